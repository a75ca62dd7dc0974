import { describe, expect, it, vi } from 'vitest'
import { openApp, touch } from '@kit'
import { aMachine } from '../../../../stand-in/records/machines'
import { anOrder } from '../../../../stand-in/records/sales'

const page = 'managementItem_1/revenueStatistics/revenueStatistics'
const total = '/new_admin/order/total'
const days = '/new_admin/order/static'
const orderList = '/new_admin/order/list'
const figures = (pay_money: unknown, more = {}) => ({ state: 1, data: { list: { pay_money, ...more } } })

const on = (day: string) => vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${day}T12:00`) })

describe('the period', () => {
  it('begins at 00:00:00 and ends at 23:59:59', async () => {
    on('2024-03-01')
    const app = await openApp(page)
    const today = { begin_time: '2024-03-01 00:00:00', end_time: '2024-03-01 23:59:59' }
    for (const path of [total, days])
      expect(app.sent(path)).toMatchObject({
        ...today,
        agent_id: '7',
        machine_id: '',
        machine_group: '',
        machine_type: '',
      })
    await app.tap('components.select.thisWeek')
    expect(app.sent(total)).toMatchObject({ begin_time: '2024-02-26 00:00:00', end_time: '2024-03-03 23:59:59' })
    await app.tap('components.select.thisMonth')
    expect(app.sent(total)).toMatchObject({ begin_time: '2024-03-01 00:00:00', end_time: '2024-03-31 23:59:59' })
  })

  it('is the one selected last, even if its reply arrives first', async () => {
    const app = await openApp(page, { replies: { [total]: () => figures(7770) } })
    await app.see('7770.00')
    const week = app.hold(total)
    await app.tap('components.select.thisWeek')
    expect(app.shows('7770.00')).toBe(false)
    const month = app.hold(total)
    await app.tap('components.select.thisMonth')
    const today = app.hold(total)
    await app.tap('components.select.today')
    today.reply(figures(7773))
    await app.see('7773.00')
    month.reply(figures(7772))
    week.reply(figures(7774))
    await app.settled()
    await app.see('7773.00')
  })

  it('changes to the new day when the app becomes visible again', async () => {
    on('2024-03-01')
    const app = await openApp(page)
    vi.setSystemTime(new Date('2024-03-02T08:00'))
    document.dispatchEvent(new Event('visibilitychange'))
    await app.see('2024-03-02 00:00')
    expect(app.sent(total)).toMatchObject({ begin_time: '2024-03-02 00:00:00' })
  })

  it('changes to the new day with the next reload, but not with a download', async () => {
    on('2024-03-01')
    const app = await openApp(page)
    vi.setSystemTime(new Date('2024-03-02T08:00'))
    await app.tap('common.downloadReport')
    expect(app.sent('/new_admin/order/export')).toMatchObject({ begin_time: '2024-03-01 00:00:00' })
    await app.tap('common.cancel')
    await app.tap('pages.market.orderDetail')
    expect(app.sent(total)).toMatchObject({ begin_time: '2024-03-02 00:00:00' })
    expect(app.sent(orderList)).toMatchObject({ begin_time: '2024-03-02 00:00:00', machine_id: '', keyword: '' })
    await app.see('2024-03-02 00:00')
  })

  it('hides the old figures when it changes to a new day', async () => {
    on('2024-03-01')
    const app = await openApp(page, {
      replies: { [total]: () => figures(7771), [days]: () => new Response('', { status: 500 }) },
    })
    await app.see('7771.00')
    vi.setSystemTime(new Date('2024-03-02T08:00'))
    app.hold(total)
    await app.tap('own.list.retry')
    await app.see('2024-03-02 00:00')
    expect(app.shows('7771.00')).toBe(false)
  })

  it('changes to a range of at most 31 days when the user taps GO', async () => {
    on('2024-03-15')
    const app = await openApp(page)
    const choose = async (end: string, row: string) => {
      await app.tap(end)
      await app.tap(row)
      await app.tap('common.confirm')
    }
    await choose('2024-03-15 00:00', '02')
    await app.see('2024-02-15 00:00')
    const isFaded = () => getComputedStyle(app.element('营收')!.closest('.scroll-list')!).opacity !== '1'
    expect([isFaded(), app.isMarked('components.select.today')]).toEqual([true, false])
    await app.tap('GO')
    expect(isFaded()).toBe(false)
    expect(app.sent(total)).toMatchObject({ begin_time: '2024-02-15 00:00:00', end_time: '2024-03-15 23:59:59' })
    const requestsBefore = app.requests(total).length
    await choose('2024-02-15 00:00', '01')
    await app.tap('GO')
    await app.see('tips.maxSearchData')
    expect(app.requests(total)).toHaveLength(requestsBefore)
    await app.tap('common.downloadReport')
    expect(app.requests('/new_admin/order/export')).toEqual([])
    await app.tap('pages.market.orderDetail') // reloads the old period, since the new one is too long
    expect(app.sent(total)).toMatchObject({ begin_time: '2024-02-15 00:00:00' })
    expect(isFaded()).toBe(true)
    await app.tap('components.select.today')
    expect(app.sent(total)).toMatchObject({ begin_time: '2024-03-15 00:00:00' })
  })

  it('is the day of the reminder that opened the page', async () => {
    const app = await openApp(`/${page}?msg_time=2024-03-10`)
    expect(app.sent(total)).toMatchObject({ begin_time: '2024-03-10 00:00:00', end_time: '2024-03-10 23:59:59' })
  })
})

describe('the figures', () => {
  it('show below their titles: in total, by day and by order', async () => {
    on('2024-03-01')
    const counts = { pay_orders: 9, total_goods_number: 12, success_goods_number: 10, active_users: 8 }
    const payments = { expend_pay_money: 2, coupon_pay_money: 3, member_pay_money: 4, cash_pay_money: 5 }
    const members = { increase_member: 11, spread_member: 13, active_member_users: 22, member_recharge_money: 23 }
    const others = { offline_cash_change: 1, bank_card_pay_money: 6, online_refund_money: 7, profit: 40 }
    const sums = { pay_money: 100, total_orders: 21, ...counts, ...payments, ...members, ...others }
    const paid = { money: 20, pay_money: 12, expend_money: 3, coupon_lessen: 5, refund_money: 2, profit: 7 }
    const sale = anOrder({ id: 1, machine_id: 43, time: '2024-03-01 08:00:00', pay_type: 3, num: 1, ...paid })
    const app = await openApp(page, {
      orders: [sale],
      replies: {
        [total]: () => figures(sums.pay_money, sums),
        [days]: ({ fields }) => ({
          state: 1,
          data: { list: [{ ...sums, pay_date: `2024-03-0${fields.page}` }], count: 2 },
        }),
      },
    })
    await app.see('营收 100.00')
    await app.see('支付订单数 9 线下现金找零 1.00 支付订单总件数 12 成功件数 10 失败件数 2 优惠券抵扣金额 3.00')
    await app.see('会员支付金额 4.00 在线退款金额 7.00 利润 40.00 活跃用户数 8 现金支付 5.00 刷卡 6.00')
    await app.see(
      '日期 营收金额 支付订单数 成功售出件数 会员支付金额 消费金支付金额 优惠券抵扣金额 退款金额 利润 新增会员数',
    )
    const day = '100.00 9 10 4.00 2.00 3.00 7.00 40.00 11 13'
    await expect.poll(() => app.rows()).toEqual([`2024-03-01 ${day}`, `2024-03-02 ${day}`])
    await app.tap('pages.market.orderDetail')
    await app.see('订单总金额 支付金额 消费金支付金额 优惠券抵扣金额 退款金额 利润 支付方式')
    await expect
      .poll(() => app.rows())
      .toEqual(['2024-03-01 08:00:00 DD0000000001 20.00 12.00 3.00 5.00 2.00 7.00 现金支付'])
  })

  it("show the server's message, not 0, if there are none", async () => {
    const replies = { [total]: () => ({ state: 0, msg: 'Not counted yet' }) as object }
    const app = await openApp(page, { replies, orders: [] })
    await app.see('Not counted yet')
    expect([app.shows('0.00'), app.shows('own.list.retry')]).toEqual([false, false])
    replies[total] = () => figures('12.5')
    await app.tap('components.select.thisWeek')
    await app.see('12.50')
    replies[total] = () => ({ state: 5, msg: 'Closed until noon' }) // a refusal, which can be retried
    await app.tap('components.select.today')
    await app.see('own.list.retry')
    await app.see('Closed until noon')
  })

  it('and the rows reload with one tap', async () => {
    const replies: Record<string, () => object> = {}
    for (const path of [total, days]) replies[path] = () => new Response('<html>', { status: 502 })
    const app = await openApp(page, { replies })
    await app.see('tips.loadFail')
    replies[total] = () => figures('12.5')
    replies[days] = () => ({ state: 1, data: { list: [{ pay_date: '2024-03-01' }], count: 1 } })
    ;[...app.list().querySelectorAll('button')].at(-1)!.click() // the retry button in place of the rows
    await app.see('12.50')
    await app.see('2024-03-01')
  })

  it('stay during a reload, even if it fails, unless the period changes', async () => {
    const app = await openApp(page, { replies: { [total]: () => figures(12.5) }, orders: [] }) // an order might show the same amount
    await app.see('12.50')
    const late = app.hold(total)
    await app.tap('pages.market.orderDetail')
    expect(app.shows('12.50')).toBe(true)
    late.lose()
    await app.see('tips.loadFail')
    expect(app.shows('12.50')).toBe(true)
    const week = app.hold(total)
    await app.tap('components.select.thisWeek')
    expect(app.shows('12.50')).toBe(false)
    week.lose()
    await app.see('own.list.retry')
  })

  it('are 0 if nothing was sold, and accept thousands separators', async () => {
    const replies = { [total]: () => ({ state: 1, data: { list: [] } }) as object }
    const app = await openApp(page, { replies })
    await app.see('营收 0.00')
    replies[total] = () => figures('1,234.50')
    await app.tap('components.select.thisWeek')
    await app.see('营收 1234.50')
  })

  it.each([
    [{ total_goods_number: 9, success_goods_number: '7' }, '失败件数 2'],
    [{ total_goods_number: 7, success_goods_number: 9 }, '失败件数 0'],
    [{ success_goods_number: 9 }, '失败件数 0'],
  ])('count failed goods: %j shows "%s"', async (goods, failed) => {
    const app = await openApp(page, { replies: { [total]: () => figures(1, goods) } })
    await app.see(failed)
  })
})

describe('below the figures', () => {
  const machines = [1, 2].map(id =>
    aMachine({ machine_id: id, machine_code: `86000${id}`, machine_title: `M${id}`, machine_group_id: id }),
  )
  const sold = (count: number) =>
    Array.from({ length: count }, (_, n) =>
      anOrder({ id: count - n, machine_id: 1 + (n % 2), time: '2024-03-01 08:00:00' }),
    )

  it('loads a second page of orders at once, and opens an order', async () => {
    on('2024-03-01')
    const app = await openApp(page, { machines, orders: sold(30) })
    await app.tap('pages.market.orderDetail')
    await expect.poll(() => app.requests(orderList).map(({ fields }) => fields.page)).toEqual(['1', '2'])
    await touch(() => document.querySelector('.page:not(.under) [role=cell]')!) // in the first row
    await app.at('managementItem_15/order/detail')
    expect(app.query()).toEqual({ orders_id: '30' })
    await app.back()
    await expect.poll(() => document.activeElement?.textContent).toContain('DD0000000030')
  })

  it('filters orders only by machine, and says so', async () => {
    on('2024-03-01')
    const app = await openApp(page, { machines, orders: sold(4) })
    await app.tap('own.filter')
    await app.tap('components.select.deviceID')
    await app.tap('860002 (M2)')
    await app.tap('common.confirm')
    await app.tap('components.select.deviceGroup')
    await app.tap('West side')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    expect(app.sent(total)).toMatchObject({ machine_id: '2', machine_group: '2' })
    await app.see('20.00')
    expect(app.shows('own.ordersByMachine')).toBe(false)
    await app.tap('pages.market.orderDetail')
    await app.see('own.ordersByMachine')
    expect(app.sent(orderList)).toMatchObject({ machine_id: '2' })
    expect(app.sent(orderList)).not.toHaveProperty('machine_group')
  })

  it('clears a filter without results in one reload', async () => {
    on('2024-03-01')
    const app = await openApp(page, { machines, orders: sold(1) })
    await app.tap('own.filter')
    await app.tap('components.select.deviceID')
    await app.tap('860002 (M2)')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    await app.see('own.list.clear')
    const requestsBefore = [total, days].map(path => app.requests(path).length)
    await app.tap('own.list.clear')
    await app.see('2024-03-01')
    expect([total, days].map((path, n) => app.requests(path).length - requestsBefore[n]!)).toEqual([1, 1])
    expect(app.sent(total)).toMatchObject({ machine_id: '' })
  })

  it('keeps the column titles in view, and renders only some of 2,000 orders', async () => {
    const row = (n: number) => ({ id: n, out: `No ${n}`, time: '2024-03-01 08:00:00', money: 3.5 })
    const replies = {
      [orderList]: ({ fields }: { fields: Record<string, string> }) => ({
        state: 1,
        data: { list: Array.from({ length: fields.page === '1' ? 2000 : 0 }, (_, n) => row(n)) },
      }),
    }
    const app = await openApp(page, { replies })
    await app.tap('pages.market.orderDetail')
    await app.see('No 0')
    const boxOf = (text: string) => app.element(text)!.closest('.line > span')!.getBoundingClientRect()
    app.list().scrollTo({ top: 60_000, left: 200 })
    await expect.poll(() => app.rows(/No \d+/).at(-1)).toMatch(/No 1\d{3}/) // a busy browser may still render the first rows
    expect(app.rows().length).toBeLessThan(60)
    const title = boxOf('订单总金额')
    expect(title.top).toBeGreaterThanOrEqual(app.list().getBoundingClientRect().top)
    expect(boxOf('3.50').right).toBeCloseTo(title.right, 0)
  })
})

describe('the report', () => {
  it('is offered as a complete link, to open or to copy', async () => {
    const copied: string[] = []
    const app = await openApp(page, {
      replies: { '/new_admin/order/export': () => ({ state: 1, data: { url: '/static/a.csv?day=1&of=2' } }) },
      phone: { copy: text => Promise.resolve(Boolean(copied.push(text))) },
    })
    await app.tap('common.downloadReport')
    const link = document.querySelector<HTMLAnchorElement>('[role=alertdialog] a')!
    expect([link.textContent, link.href]).toEqual(Array(2).fill(`${location.origin}/static/a.csv?day=1&of=2`))
    expect([link.target, link.rel]).toEqual(['_blank', 'noopener noreferrer'])
    await app.tap('common.copy')
    expect(copied).toEqual([`${location.origin}/static/a.csv?day=1&of=2`])
  })

  it.each([
    ['refused', { state: 0 }, '导出失败，暂无数据'],
    ['refused for a reason', { state: 0, msg: 'Reports are closed until noon' }, 'Reports are closed until noon'],
    ['without a link', { state: 1, msg: 'Done', data: { url: '' } }, '导出失败，暂无数据'],
  ])('fails with a message if %s', async (_, reply, says) => {
    const app = await openApp(page, { replies: { '/new_admin/order/export': () => reply } })
    await app.tap('common.downloadReport')
    await app.see(says)
  })
})
