import { describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { addOverlay } from '@/navigation/overlays'
import { entries, nav } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import { ask } from '@/ui/overlay/dialog'

const a = 'profile/bank/bank'
const b = 'profile/agreement/agreement'
const c = 'profile/license/license'
const open = () => entries.map(entry => entry.address)
const browser = async (step: 'back' | 'forward') => {
  const moved = new Promise(resolve => addEventListener('popstate', resolve, { once: true }))
  history[step]()
  await moved
}

it('a page opens on top, and what it hands back reaches the caller', async () => {
  const app = await openApp(a)
  const result = nav.open<string>(b, { machine: { title: '50% & more' }, none: undefined })
  await app.at(b)
  expect(JSON.parse(String(app.query().machine))).toEqual({ title: '50% & more' })
  nav.back('chosen')
  expect(await result).toBe('chosen')
  expect(open()).toEqual([a])
})

it('the same address can be open twice, each with its own query', async () => {
  const app = await openApp(a)
  void nav.open(a, { n: 1 })
  await expect.poll(open).toEqual([a, a])
  void nav.open(`/${a}?x=1&&y=2`, { n: 2 })
  await expect.poll(open).toEqual([a, a, a])
  expect(app.query()).toEqual({ x: '1', y: '2', n: '2' })
  await app.back()
  await expect.poll(app.query).toEqual({ n: '1' })
})

it('an address that no page has leaves everything as it is', async () => {
  await openApp(a)
  expect(await nav.open('managementItem_9/replenishmentRecord/recordDetail' as PagePath)).toBeUndefined()
  await nav.redirect('constructor' as PagePath)
  expect(open()).toEqual([a])
})

it('a page that leaves by itself does so below a message, which stays until it is tapped', async () => {
  const app = await openApp(a)
  void nav.open(b)
  await app.at(b)
  void ask({ content: 'No reply' }, { stays: true })
  await app.see('No reply')
  nav.back()
  await app.at(a)
  await app.tap('common.confirm')
  await app.miss('No reply')
  expect(open()).toEqual([a])
})

it("the browser's own back and forward move between pages", async () => {
  const app = await openApp(a)
  void nav.open(b)
  await app.at(b)
  await browser('back')
  await app.at(a)
  await browser('forward')
  await app.at(b)
})

it('a quick step back and forward builds the page once more, not twice', async () => {
  const groups = 'managementItem_2/machineGroup/machineGroup'
  const app = await openApp(a)
  void nav.open(groups)
  await app.at(groups)
  await app.settled()
  const shown = new Set<Element>()
  const watcher = new MutationObserver(() => document.querySelectorAll('.page').forEach(page => shown.add(page)))
  watcher.observe(document.querySelector('.stack')!, { childList: true })
  document.querySelectorAll('.page').forEach(page => shown.add(page))
  await browser('back')
  await browser('forward')
  await app.at(groups)
  await app.settled()
  await expect.poll(() => document.querySelectorAll('.page').length).toBe(2)
  watcher.disconnect()
  expect(shown.size).toBe(3)
})

it('a page on its way out takes a touch and a search without a fault', async () => {
  const app = await openApp(a)
  void nav.open('managementItem_2/machineList/machineList')
  await app.at('managementItem_2/machineList/machineList')
  await app.settled()
  const [field, target] = ['[type=search]', '.scroll-list'].map(part =>
    document.querySelector(`.page:last-child ${part}`)!,
  )
  await app.back()
  await app.at(a)
  const fault = vi.fn()
  addEventListener('error', fault)
  const touches = [new Touch({ identifier: 1, target: target!, clientX: 100, clientY: 200 })]
  target!.dispatchEvent(new TouchEvent('touchstart', { touches }))
  field!.dispatchEvent(new Event('input'))
  field!.closest('form')!.dispatchEvent(new Event('submit', { cancelable: true }))
  removeEventListener('error', fault)
  expect(fault).not.toHaveBeenCalled()
})

it('a page put in the place of another is not found by going back', async () => {
  const app = await openApp(a)
  void nav.open(b)
  await app.at(b)
  await nav.redirect(c)
  expect(open()).toEqual([a, c])
  await app.back()
  await app.at(a)
})

it('a relaunch closes every page, in the history too', async () => {
  const app = await openApp(a)
  void nav.open(b)
  await app.at(b)
  await nav.relaunch(c)
  expect(open()).toEqual([c])
  nav.back()
  await app.at('pages/index/index')
})

it('a relaunch while a page goes back by itself takes no step that would lead out of the app', async () => {
  const app = await openApp(a)
  const opened = nav.open(b)
  await app.at(b)
  const steps = vi.spyOn(history, 'go')
  nav.back('chosen')
  await nav.relaunch(c)
  await app.settled()
  expect(steps.mock.calls).toEqual([[-1]])
  steps.mockRestore()
  expect(open()).toEqual([c])
  expect(await opened).toBeUndefined()
})

it('two quick taps on back go back once', async () => {
  const app = await openApp(a)
  void nav.open(b)
  await app.at(b)
  void nav.open(c)
  await app.at(c)
  nav.back()
  nav.back()
  await app.at(b)
  await app.settled()
  expect(open()).toEqual([a, b])
})

it.each([
  ['past the one that led to it', b, [a, b]],
  ['to the one before when the wanted one is not open', 'profile/profile/profile', [a, b, c]],
] as const)('a page can go back %s', async (_, to, stays) => {
  const app = await openApp(a)
  for (const page of [b, c, b] as const) {
    void nav.open(page)
    await app.at(page)
  }
  nav.back(undefined, to)
  await expect.poll(open).toEqual(stays)
})

describe('several pages close at once', () => {
  const home = 'pages/index/index'
  it.each<[what: string, steps: number, base: PagePath, stays: string[]]>([
    ['as many as are named', 2, a, [a, b]],
    ['all of them, down to the first', 3, a, [a]],
    ['no more than there are: home is the last', 5, a, [home]],
    ['home itself stays open', 5, home, [home]],
  ])('%s', async (_, steps, base, stays) => {
    const app = await openApp(base)
    const first = entries[0]
    for (const page of [b, c, b] as const) {
      void nav.open(page)
      await app.at(page)
    }
    nav.back(undefined, steps)
    nav.back()
    await expect.poll(open).toEqual(stays)
    await app.settled()
    expect(open()).toEqual(stays)
    expect(entries[0] === first).toBe(stays[0] === base)
  })
})

describe('who is signed out', () => {
  it('sees no page by typing its address', async () => {
    const app = await openApp('pages/index/index')
    await app.tap('pages.login.changeAccount')
    await app.at('pages/login/login')
    const moved = new Promise(resolve => addEventListener('popstate', resolve, { once: true }))
    location.hash = `#/${a}`
    await moved
    await app.settled()
    expect(open()).toEqual(['pages/login/login'])
    await expect.poll(() => location.hash).toBe('#/pages/login/login')
  })
})

describe('who points with keys or hears the page', () => {
  const focused = () => document.activeElement?.textContent?.trim()

  it('begins a new page at its heading, and goes on at what had opened it', async () => {
    const app = await openApp('managementItem_2/machineGroup/machineGroup')
    await expect.poll(() => [focused(), document.title]).toEqual(['设备分组', '设备分组 – tolvo'])
    expect(getComputedStyle(document.activeElement!).outlineStyle).toBe('none') // nobody has chosen it
    const { group_title } = app.world.groups[0]!
    await app.tap(group_title)
    await app.tap('operate.distributionEquipment')
    await expect.poll(() => [focused(), document.title]).toEqual(['设备列表', '设备列表 – tolvo'])
    await app.back()
    await expect.poll(focused).toContain(group_title)
  })
})

describe('two steps at the same moment', () => {
  const screenAndAddress = () => [entries.at(-1)!.address, location.hash.slice(2)]
  async function atThird() {
    const app = await openApp(a)
    for (const page of [b, c] as const) {
      void nav.open(page)
      await app.at(page)
    }
    return app
  }

  it('back and back again over a dialog close it, and the page at most once', async () => {
    const app = await atThird()
    const close = vi.fn()
    addOverlay(close)
    history.back()
    history.back()
    await expect.poll(() => close.mock.calls.length).toBe(1)
    await app.settled()
    await expect.poll(screenAndAddress).toEqual([c, c])
  })

  it('the way back of the page and that of the user are one, also on a phone that takes long to draw', async () => {
    const app = await atThird()
    const drawSlowly = () => {
      for (const start = performance.now(); performance.now() - start < 150;);
    }
    addEventListener('popstate', drawSlowly, { once: true })
    nav.back()
    history.back()
    await app.at(b)
    await app.settled()
    await expect.poll(screenAndAddress).toEqual([b, b])
  })
})

describe('a step back closes what is open over the page', () => {
  it('the topmost first, then the page', async () => {
    const app = await openApp(a)
    void nav.open(b)
    await app.at(b)
    const [below, above] = [vi.fn(), vi.fn()]
    addOverlay(below)
    addOverlay(above)
    const address = location.href
    /** The browser has stepped back by then, and the stack puts the address back. */
    const backAndAgain = async () => {
      await browser('back')
      await expect.poll(() => location.href).toBe(address)
    }
    await backAndAgain()
    expect([above, below].map(close => close.mock.calls.length)).toEqual([1, 0])
    await backAndAgain()
    expect([above, below].map(close => close.mock.calls.length)).toEqual([1, 1])
    expect(open()).toEqual([a, b])
    await browser('back')
    await app.at(a)
  })

  it('leaving the page closes it too, unless it is the app that asks', async () => {
    const app = await openApp(a)
    const [page, whole] = [vi.fn(), vi.fn()]
    addOverlay(page)
    const end = addOverlay(whole, true)
    void nav.open(b)
    await app.at(b)
    expect(page).toHaveBeenCalledOnce()
    expect(whole).not.toHaveBeenCalled()
    end()
  })
})
