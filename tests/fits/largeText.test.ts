import { describe, expect, it } from 'vitest'
import { page as screen } from 'vitest/browser'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { aMachine } from '../../stand-in/records/machines'
import { anOrder } from '../../stand-in/records/sales'
import { everyPageFits, offScreen, useTextSize } from './everyPage'

everyPageFits('en', 390, 1.3)

describe('at 1.3 times the text size', () => {
  useTextSize(1.3)

  it("shows the ellipsis of a machine's long name within its card", async () => {
    await screen.viewport(390, 740)
    const machine_title =
      'International Airport T2, milk tea in the arrivals hall beside gate 12 (near the baggage claim)'
    const app = await openApp('/managementItem_15/order/detail?orders_id=1', {
      language: 'en',
      machines: [aMachine({ machine_id: 43, machine_title })],
      orders: [anOrder({ id: 1, machine_id: 43 })],
    })
    await app.see(machine_title)
    const card = app.element(machine_title)!.closest('.card')!
    expect(card.scrollWidth).toBe(card.clientWidth)
  })
})

describe('at twice the text size', () => {
  useTextSize(2)

  /** The boxes of a rendered text, one for each line. */
  function drawn(text: string) {
    const shows = (element: Element) => element.checkVisibility() && (element as HTMLElement).innerText === text
    const range = document.createRange()
    range.selectNodeContents([...document.querySelectorAll('.page:not(.under) *')].findLast(shows)!)
    return [...range.getClientRects()]
  }

  it("wraps neither the user's name nor the revenue on the home page", async () => {
    const total = { state: 1, data: { list: { pay_money: 1234567.89, pay_orders: 3, profit: 4 } } }
    const app = await openApp('pages/index/index', {
      language: 'en',
      replies: { '/new_admin/order/total': () => total },
    })
    await app.see('1234567.89')
    expect([drawn('demo'), drawn('1234567.89')].map(lines => lines.length)).toEqual([1, 1])
  })

  it("shows a machine's states below its name", async () => {
    const machines = [aMachine({ machine_title: 'Hall', machine_is_warn: 0 })]
    const app = await openApp('managementItem_2/replenish/machine', { language: 'en', machines })
    await app.see('Hall')
    const [name, state] = [drawn('Hall'), drawn('Low stock')]
    expect(name).toHaveLength(1)
    expect(state[0]!.top).toBeGreaterThan(name[0]!.bottom)
  })

  it.each<[list: PagePath, name: string]>([
    ['managementItem_3/goodsList/goodsList', 'Lemon tea'],
    ['managementItem_5/changeGoods/changeGoods', 'Lemon tea'],
    ['managementItem_17/service/service', 'Night support'],
  ])('shows a name below its picture, not beside it, in %s', async (list, name) => {
    const app = await openApp(list, { language: 'en' })
    await app.see(name)
    const picture = app.element(name)!.closest('.list-row')!.querySelector('.picture, .round-picture')!
    expect(drawn(name)[0]!.top).toBeGreaterThanOrEqual(picture.getBoundingClientRect().bottom)
  })

  it.each<[form: PagePath, entry: string]>([
    ['/managementItem_11/productPush/productPushDetail?picture_id=5', 'Date range'],
    ['/managementItem_21/accountNumDetail/accountNumDetail?id=12', 'Cell phone number'],
    ['managementItem_8/offlineCard/offlineCard', 'Create a pickup code'],
  ])('keeps every control of %s within a narrow screen', async (form, entry) => {
    await screen.viewport(360, 740)
    const app = await openApp(form, { language: 'en' })
    await app.see(entry)
    expect(offScreen()).toEqual([])
  })

  it('has room for both buttons of a popup', async () => {
    await screen.viewport(360, 740)
    const app = await openApp('managementItem_2/machineGroup/machineGroup', { language: 'ru' })
    await app.tap('Создать группу')
    await app.see('Подтвердить')
    const popup = document.querySelector('[role=dialog]')!
    expect(popup.scrollWidth).toBe(popup.clientWidth)
  })

  it('has room for both buttons of the scanner', async () => {
    await screen.viewport(360, 740)
    const app = await openApp('pages/index/index', { language: 'ru' })
    await app.tap('Привязать устройство')
    await expect.poll(() => document.querySelector('.scanner-foot')).not.toBeNull()
    const foot = document.querySelector('.scanner-foot')!
    expect(foot.scrollWidth).toBe(foot.clientWidth)
  })

  it('shows the number of a bank card to its last digit', async () => {
    await screen.viewport(360, 740)
    const app = await openApp('profile/dataFillIn/checkData', { language: 'en' })
    await app.see('6222020200012345678')
    for (const line of drawn('6222020200012345678')) expect(line.right).toBeLessThan(360)
  })

  it('keeps room for the list of machines above the payment', async () => {
    await screen.viewport(360, 740)
    const app = await openApp('profile/serviceRenewal/serviceRenewal', { language: 'en' })
    await app.see('Confirm payment')
    expect(app.list().clientHeight).toBeGreaterThan(200)
  })
})
