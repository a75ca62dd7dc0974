import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { everyPageFits, useTextSize } from './everyPage'

everyPageFits('en', 390, 1.3)

describe('at twice the size', () => {
  useTextSize(2)

  /** What is drawn of a text: one box a line. */
  function drawn(text: string) {
    const shows = (element: Element) => element.checkVisibility() && (element as HTMLElement).innerText === text
    const range = document.createRange()
    range.selectNodeContents([...document.querySelectorAll('.page:not(.under) *')].findLast(shows)!)
    return [...range.getClientRects()]
  }

  it("home keeps the user's name and the revenue on one line each", async () => {
    const total = { state: 1, data: { list: { pay_money: 1234567.89, pay_orders: 3, profit: 4 } } }
    const app = await openApp('pages/index/index', {
      language: 'en',
      replies: { '/new_admin/order/total': () => total },
    })
    await app.see('1234567.89')
    expect([drawn('demo'), drawn('1234567.89')].map(lines => lines.length)).toEqual([1, 1])
  })

  it("a machine's states stand below its name", async () => {
    const app = await openApp('managementItem_2/replenish/machine', { language: 'en' })
    await app.see('中央车站 1 号')
    const [name, state] = [drawn('中央车站 1 号'), drawn('Low stock')]
    expect(name).toHaveLength(1)
    expect(state[0]!.top).toBeGreaterThan(name[0]!.bottom)
  })
})
