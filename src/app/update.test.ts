import { describe, expect, it, vi } from 'vitest'
import { openApp, type Setup } from '@kit'
import { baseUrl } from '@/deployment'
import { store } from '@/session/store'
import { androidCheckUpload } from './update'

const record = { versionName: '0.9.9', branch: 'release_v1', appName: 'tolvo.apk' }
const packageFile = '/apk/agent/release_v1/tolvo.apk'

const packages = { verify: async () => true, install: async () => 'installed' as const, restart: vi.fn() }
const openWith = (data: unknown, { replies, phone }: Setup = {}) =>
  openApp('pages/login/login', {
    as: null,
    replies: { '/apk/agent/release_v1/version.json': () => ({ data }), ...replies },
    phone: { packages, ...phone },
  })

describe('offers no update if', () => {
  it.each([
    ["the server has this build's version", { ...record, versionName: '1.0.0' }],
    ['the version record is malformed', { ...record, versionName: ['0.9.9'] }],
    ['the version record names no package', { versionName: '0.9.9' }],
    ['there is no version record', undefined],
  ])('%s', async (_, data) => {
    const app = await openWith(data)
    await androidCheckUpload()
    expect(app.shows('components.app.upgrade')).toBe(false)
  })
  it("the phone can't install Android packages", async () => {
    const app = await openWith(record, { phone: { packages: undefined } })
    const before = app.requests() // may include the check of the app's own start, which an earlier test began
    await androidCheckUpload()
    expect(app.requests()).toEqual(before)
  })
})

it('shows the download progress over the page', async () => {
  const app = await openApp('pages/index/index')
  store.setDownProgress(49)
  await app.see('49%')
  store.setDownProgress('')
  await app.miss('login.downloadProgress')
})

it('opens the package in the system browser if the server demands that, and reports a failure', async () => {
  const openLink = vi.fn(async () => false)
  const app = await openWith({ ...record, reDownload: 1 }, { phone: { openLink } })
  const checked = androidCheckUpload()
  await app.see('components.app.upgradeVersionTip')
  await app.tap('common.confirm')
  await checked
  expect(openLink).toHaveBeenCalledWith(baseUrl + packageFile)
  await app.see('components.app.downloadFail')
})

describe('a confirmed update', () => {
  const whole = () => new Response('x'.repeat(1000), { headers: { 'Content-Length': '1000' } })

  it.each([
    { what: 'is installed and restarts the app', restarts: 1 },
    {
      what: "isn't installed if its signature is wrong",
      forms: { verify: async () => false },
      says: 'components.app.setupFail',
      restarts: 0,
    },
    {
      what: 'reports a failed installation',
      forms: { install: async () => 'failed' as const },
      says: 'components.app.setupFail',
      restarts: 0,
    },
    {
      what: "doesn't restart the app if the phone's own installer continues",
      forms: { install: async () => 'handed over' as const },
      restarts: 0,
    },
    {
      what: 'reports a missing package',
      reply: () => new Response('', { status: 404 }),
      says: 'components.app.downloadFail',
      restarts: 0,
    },
  ])('$what', async ({ forms, reply = whole, says, restarts }) => {
    const restart = vi.fn()
    const app = await openWith(record, {
      replies: { [packageFile]: reply },
      phone: { packages: { ...packages, ...forms, restart } },
    })
    const progress = vi.spyOn(store, 'setDownProgress')
    const checked = androidCheckUpload()
    await app.see('当前版本为：v1.0.0 新版：v0.9.9')
    await app.tap('common.confirm')
    await checked
    if (says) await app.see(says)
    if (reply === whole) expect(progress).toHaveBeenCalledWith(100)
    expect(store.downProgress).toBe('')
    expect(restart).toHaveBeenCalledTimes(restarts)
    if (reply !== whole) app.expectComplaint('does not know') // the test kit complains of each 404
  })
})
