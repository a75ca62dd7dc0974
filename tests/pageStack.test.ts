import { describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { addOverlay } from '@/navigation/overlays'
import { entries, nav } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import { ask } from '@/ui/overlay/dialog'

// Three small pages.
const a = 'profile/bank/bank'
const b = 'profile/agreement/agreement'
const c = 'profile/license/license'
const openPages = () => entries.map(entry => entry.address)
const browser = async (step: 'back' | 'forward') => {
  const moved = new Promise(resolve => addEventListener('popstate', resolve, { once: true }))
  history[step]()
  await moved
}

it('opens a page on top, and returns its result to the caller', async () => {
  const app = await openApp(a)
  const result = nav.open<string>(b, { machine: { title: '50% & more' }, none: undefined })
  await app.at(b)
  expect(JSON.parse(String(app.query().machine))).toEqual({ title: '50% & more' })
  nav.back('chosen')
  expect(await result).toBe('chosen')
  expect(openPages()).toEqual([a])
})

it('opens the same address several times, each with its own query', async () => {
  const app = await openApp(a)
  void nav.open(a, { n: 1 })
  await expect.poll(openPages).toEqual([a, a])
  void nav.open(`/${a}?x=1&&y=2`, { n: 2 })
  await expect.poll(openPages).toEqual([a, a, a])
  expect(app.query()).toEqual({ x: '1', y: '2', n: '2' })
  await app.back()
  await expect.poll(app.query).toEqual({ n: '1' })
})

it('ignores an unknown address', async () => {
  await openApp(a)
  expect(await nav.open('managementItem_9/replenishmentRecord/recordDetail' as PagePath)).toBeUndefined()
  await nav.redirect('constructor' as PagePath)
  expect(openPages()).toEqual([a])
})

it('closes a page without closing a dialog that belongs to the whole app', async () => {
  const app = await openApp(a)
  void nav.open(b)
  await app.at(b)
  void ask({ content: 'No reply' }, { stays: true })
  await app.see('No reply')
  nav.back()
  await app.at(a)
  await app.tap('common.confirm')
  await app.miss('No reply')
  expect(openPages()).toEqual([a])
})

it("follows the browser's back and forward buttons", async () => {
  const app = await openApp(a)
  void nav.open(b)
  await app.at(b)
  await browser('back')
  await app.at(a)
  await browser('forward')
  await app.at(b)
})

it('remounts a page only once after quick steps back and forward', async () => {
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
  expect(shown.size).toBe(3) // both pages, and the second one again
})

it('handles touches and searches on a closing page without an error', async () => {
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

it("doesn't go back to a page that was replaced", async () => {
  const app = await openApp(a)
  void nav.open(b)
  await app.at(b)
  await nav.redirect(c)
  expect(openPages()).toEqual([a, c])
  await app.back()
  await app.at(a)
})

it('closes all earlier pages on relaunch, and opens home on a step back', async () => {
  const app = await openApp(a)
  void nav.open(b)
  await app.at(b)
  await nav.relaunch(c)
  expect(openPages()).toEqual([c])
  nav.back()
  await app.at('pages/index/index')
})

it("doesn't leave the app on a relaunch while a page is closing", async () => {
  const app = await openApp(a)
  const opened = nav.open(b)
  await app.at(b)
  const steps = vi.spyOn(history, 'go')
  nav.back('chosen')
  await nav.relaunch(c)
  await app.settled()
  expect(steps.mock.calls).toEqual([[-1]]) // another step would leave the app
  steps.mockRestore()
  expect(openPages()).toEqual([c])
  expect(await opened).toBeUndefined()
})

it('goes back once on a double tap', async () => {
  const app = await openApp(a)
  void nav.open(b)
  await app.at(b)
  void nav.open(c)
  await app.at(c)
  nav.back()
  nav.back()
  await app.at(b)
  await app.settled()
  expect(openPages()).toEqual([a, b])
})

it.each([
  ['to a given page, and closes those above it', b, [a, b]],
  ["one page if the given one isn't open", 'profile/profile/profile', [a, b, c]],
] as const)('goes back %s', async (_, to, stays) => {
  const app = await openApp(a)
  for (const page of [b, c, b] as const) {
    void nav.open(page)
    await app.at(page)
  }
  nav.back(undefined, to)
  await expect.poll(openPages).toEqual(stays)
})

describe('going back by several pages', () => {
  const home = 'pages/index/index'
  it.each<[what: string, steps: number, base: PagePath, stays: string[]]>([
    ['closes the given number', 2, a, [a, b]],
    ['closes all except the first', 3, a, [a]],
    ['opens home if there are fewer pages', 5, a, [home]],
    ["doesn't reopen home if it is the first page", 5, home, [home]],
  ])('%s', async (_, steps, base, stays) => {
    const app = await openApp(base)
    const first = entries[0]
    for (const page of [b, c, b] as const) {
      void nav.open(page)
      await app.at(page)
    }
    nav.back(undefined, steps)
    nav.back()
    await expect.poll(openPages).toEqual(stays)
    await app.settled()
    expect(openPages()).toEqual(stays)
    expect(entries[0] === first).toBe(stays[0] === base)
  })
})

describe('a signed-out user', () => {
  it("can't open a page by typing its address", async () => {
    const app = await openApp('pages/index/index')
    await app.tap('pages.login.changeAccount')
    await app.at('pages/login/login')
    const moved = new Promise(resolve => addEventListener('popstate', resolve, { once: true }))
    location.hash = `#/${a}`
    await moved
    await app.settled()
    expect(openPages()).toEqual(['pages/login/login'])
    await expect.poll(() => location.hash).toBe('#/pages/login/login')
  })
})

describe('the keyboard focus', () => {
  const focused = () => document.activeElement?.textContent?.trim()

  it('moves to the heading of a new page, and back to the element that opened it', async () => {
    const app = await openApp('managementItem_2/machineGroup/machineGroup')
    await expect.poll(() => [focused(), document.title]).toEqual(['设备分组', '设备分组 – tolvo'])
    expect(getComputedStyle(document.activeElement!).outlineStyle).toBe('none') // the app has moved the focus, not the user
    const { group_title } = app.world.groups[0]!
    await app.tap(group_title)
    await app.tap('operate.distributionEquipment')
    await expect.poll(() => [focused(), document.title]).toEqual(['设备列表', '设备列表 – tolvo'])
    await app.back()
    await expect.poll(focused).toContain(group_title)
  })
})

describe('two simultaneous steps back', () => {
  const screenAndAddress = () => [entries.at(-1)!.address, location.hash.slice(2)]
  async function atThird() {
    const app = await openApp(a)
    for (const page of [b, c] as const) {
      void nav.open(page)
      await app.at(page)
    }
    return app
  }

  it('close a dialog once, but not its page', async () => {
    const app = await atThird()
    const close = vi.fn()
    addOverlay(close)
    history.back()
    history.back()
    await expect.poll(() => close.mock.calls.length).toBe(1)
    await app.settled()
    await expect.poll(screenAndAddress).toEqual([c, c])
  })

  it('count as one if the app makes one and the user the other', async () => {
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

describe('an overlay', () => {
  it('closes on a step back: the topmost first, the page last', async () => {
    const app = await openApp(a)
    void nav.open(b)
    await app.at(b)
    const [below, above] = [vi.fn(), vi.fn()]
    addOverlay(below)
    addOverlay(above)
    const address = location.href
    /** Steps back, and waits until the page stack has restored the address. */
    const backAndAgain = async () => {
      await browser('back')
      await expect.poll(() => location.href).toBe(address)
    }
    await backAndAgain()
    expect([above, below].map(close => close.mock.calls.length)).toEqual([1, 0])
    await backAndAgain()
    expect([above, below].map(close => close.mock.calls.length)).toEqual([1, 1])
    expect(openPages()).toEqual([a, b])
    await browser('back')
    await app.at(a)
  })

  it('closes when another page opens, unless it belongs to the whole app', async () => {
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
