import { describe, expect, it } from 'vitest'
import { h, reactive } from 'vue'
import { showPart } from '@kit'
import AddMoreSlot from './AddMoreSlot.vue'
import Collapse from './Collapse.vue'
import NavBar from './NavBar.vue'
import NavBarBottom from './NavBarBottom.vue'

describe('tabs', () => {
  const widths = () => [...document.querySelectorAll<HTMLElement>('[role=tab]')].map(tab => Math.round(tab.offsetWidth))
  const bar = () => document.querySelector('[role=tablist]')!

  it('share the bar while they fit, else the row scrolls and shows the current one', async () => {
    const page = reactive({ navTitle: ['One', { name: 'Two' }], index: 0 })
    await showPart(NavBar, page)
    expect(widths()).toEqual([195, 195])
    page.navTitle = Array.from({ length: 12 }, (_, i) => `A long title ${i}`)
    page.index = 11
    await expect.poll(() => bar().scrollWidth).toBeGreaterThan(1000)
    await expect.poll(() => bar().scrollWidth - bar().clientWidth - bar().scrollLeft).toBeLessThan(1)
  })

  it('only another tab than the current one is reported', async () => {
    const page = reactive({ navTitle: ['One', 'Two', 'Three'], index: 0 })
    const part = await showPart(NavBar, page)
    await part.tap('One')
    await part.tap('Two')
    await part.tap('Two')
    page.index = 2
    await part.settled()
    await part.tap('Three')
    expect(part.heard).toEqual([['handleDataCount', 1]])
  })

  it('a tap on the current column turns its order, another column begins descending', async () => {
    const part = await showPart(NavBarBottom, { nav_title: ['Sales', 'Orders', { name: 'Name', hideOperate: true }] })
    for (const column of ['Sales', 'Sales', 'Name', 'Name', 'Orders']) await part.tap(column)
    expect(part.heard.map(([, sort]) => sort)).toEqual([
      { index: 0, upDown: 1 },
      { index: 0, upDown: 0 },
      { index: 2, upDown: 0 },
      { index: 2, upDown: 1 },
      { index: 1, upDown: 0 },
    ])
  })
})

describe('a row of a form', () => {
  const slots = { left: () => 'Price', right: () => h('input', { placeholder: 'none yet' }) }
  const row = () => document.querySelector<HTMLElement>('.form-row')!

  it('is a button for who listens, by finger and by key', async () => {
    const part = await showPart(AddMoreSlot, {}, { left: () => 'State', right: () => 'Normal' })
    await part.tap('State')
    await part.tap('Normal')
    row().focus()
    await part.press('Enter')
    expect(part.heard).toEqual([['handleClick'], ['handleClick'], ['handleClick']])
  })

  it('names its field, and a tap on the title goes there', async () => {
    const part = await showPart(AddMoreSlot, { onHandleClick: undefined }, slots)
    expect(row().role).toBeNull()
    await part.tap('Price')
    expect(document.activeElement).toBe(document.querySelector('input'))
    expect(document.activeElement!.getAttribute('aria-labelledby')).toBe(document.querySelector('.form-title')!.id)
  })
})

describe('a part that opens and closes', () => {
  const slots = { top: () => 'Heading', bottom: () => h('input', { placeholder: 'Below' }) }
  const open = () => document.querySelector('input')!.checkVisibility({ visibilityProperty: true })

  it('follows the page and keeps what is in it', async () => {
    const part = await showPart(Collapse, {}, slots)
    await part.fill('Below', 'typed')
    part.part().hide!()
    await expect.poll(open).toBe(false)
    part.part().show!()
    await expect.poll(open).toBe(true)
    expect(document.querySelector('input')!.value).toBe('typed')
  })

  it('that starts closed opens when the page says so later, and never closes by that', async () => {
    const page = reactive({ start_show: false })
    await showPart(Collapse, page, slots)
    expect(open()).toBe(false)
    page.start_show = true
    await expect.poll(open).toBe(true)
    page.start_show = false
    await new Promise(requestAnimationFrame)
    expect(open()).toBe(true)
  })
})
