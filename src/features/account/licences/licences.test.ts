import { expect, it } from 'vitest'
import { openApp } from '@kit'

const licences = 'profile/license/license'
const saving = '/nomall/agent/gen_job'
const picture = new File(['picture'], 'a.png', { type: 'image/png' })
const open = (setup = {}) => openApp(licences, { phone: { pickPicture: async () => picture }, ...setup })

it.each(['demo', 'office', 'clerk'])('saves new pictures of licences after a confirmation by "%s"', async as => {
  const app = await open({ as })
  await app.tap('pages.personal.modifyQualifications')
  for (const licence of ['更换营业执照', 'pages.personal.foodBusinessLicense']) {
    await app.tap(licence)
    await app.tap('pages.advertisement.selectFromAlbum')
  }
  await app.tap('common.confirm')
  expect(app.requests(saving)).toEqual([])
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
  const stored = expect.stringMatching(/^\/pictures/) as string
  expect(app.sent(saving)).toMatchObject({ add_id: '7', job_pic: stored, ws_pic: stored })
  await app.at(licences)
  await app.miss('common.none')
})

it('keeps the changes after a refusal, to be sent again', async () => {
  const app = await open({ replies: { [saving]: () => ({ state: 0, msg: '' }) } })
  await app.tap('pages.personal.modifyQualifications')
  await app.tap('删除营业执照')
  // Confirms the deletion, then taps the page's button and confirms its question.
  for (let times = 0; times < 3; times++) await app.tap('common.confirm')
  await app.see('tips.changeError')
  for (let times = 0; times < 2; times++) await app.tap('common.confirm')
  expect(app.requests(saving).map(({ fields }) => fields.job_pic)).toEqual(['', ''])
})

it('lets an operator without licences add the first', async () => {
  const list = { agent_entry_status: 1, agent_job_pic: null, agent_ws_pic: '' }
  const app = await open({ replies: { '/nomall/agent/gen_agent': () => ({ state: 1, data: { list } }) } })
  await app.tap('pages.personal.modifyQualifications')
  await app.tap('pages.personal.businessLicense')
  await app.tap('pages.advertisement.selectFromAlbum')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
  expect(app.sent(saving)).toMatchObject({ job_pic: expect.stringMatching(/^.pictures/) as string, ws_pic: '' })
})

it("can't save licences that failed to load", async () => {
  const app = await openApp('profile/license/changeLicense', {
    replies: { '/nomall/agent/gen_agent': () => ({ state: 0 }) },
  })
  await app.see('tips.loadFail')
  expect(app.shows('common.confirm')).toBe(false)
})

it('shows a dash for a licence that the server omits, and leaves it out when saving', async () => {
  const list = { agent_job_pic: '/pictures/old.svg' }
  const app = await open({ replies: { '/nomall/agent/gen_agent': () => ({ state: 1, data: { list } }) } })
  await app.see('食品经营许可证 –')
  expect(app.shows('common.none')).toBe(false)
  await app.tap('pages.personal.modifyQualifications')
  await app.tap('删除营业执照')
  for (let times = 0; times < 3; times++) await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
  expect(app.sent(saving)).toMatchObject({ job_pic: '' })
  expect(app.sent(saving)).not.toHaveProperty('ws_pic')
})
