import { expect, it } from 'vitest'
import { openApp, type Context } from '@kit'
import { screen } from '../../../../tests/screen'
import { anOrder } from '../../../../stand-in/records/sales'
import { timeAgo } from '../../../../stand-in/clock'

const page = 'managementItem_1/goodsStatistics/goodsStatistics'
const rows = '/new_admin/good/static'

it('filters the goods and their report by category', async () => {
  const orders = [1, 3].map(master_id => anOrder({ id: master_id, master_id, machine_id: 43, time: timeAgo(0) }))
  const app = await openApp(page, { orders })
  const [cola, milk] = app.world.goods.filter(({ master_id }) => [1, 3].includes(master_id))
  await app.see(cola!.master_title)
  await app.see(milk!.master_title)

  await app.tap('own.filter')
  await app.tap('menu.productCategory')
  await app.tap(app.world.categories.find(({ cate_id }) => cate_id === milk!.master_cate)!.cate_title)
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.miss(cola!.master_title)
  expect(app.sent(rows)).toMatchObject({ cate_id: String(milk!.master_cate) })

  await app.tap('common.downloadReport')
  await app.see('common.copy')
  expect(app.sent('/new_admin/good/export')).toMatchObject({ cate_id: String(milk!.master_cate) })
})

it('shows the first goods before the others have loaded, and sorts all of them by any column', async () => {
  const sold = (goods_title: string, pay_goods_number: number, pay_money: string, profit: number) => ({
    goods_title,
    pay_goods_number,
    pay_money,
    profit,
  })
  const fillers = Array.from({ length: 30 }, () => sold('Gum', 5, '50.00', 4)) // more than the screen shows
  const pages = [
    [sold('Tea', 9, '20.00', 8), ...fillers],
    [sold('Cola', 10, '9.50', 3)],
    [sold('Milk', 2, '100.00', 6)],
  ]
  let giveOthers = () => {}
  const others = new Promise<void>(resolve => (giveOthers = resolve))
  async function reply({ fields }: Context) {
    if (fields.page !== '1') await others
    return { state: 1, data: { list: pages[Number(fields.page) - 1] ?? [] } }
  }
  const opened = openApp(page, { replies: { [rows]: reply } })
  await expect.poll(() => screen.shows('Tea')).toBe(true)
  giveOthers()
  const app = await opened
  const best = () => app.rows(/Tea|Cola|Milk|Gum/).slice(0, 2)
  await expect.poll(best).toEqual(['Cola', 'Tea'])
  await app.tap('pages.statistics.salesVolume')
  await expect.poll(best).toEqual(['Milk', 'Gum'])
  await app.tap('pages.statistics.salesVolume')
  await expect.poll(best).toEqual(['Cola', 'Tea'])
  await app.tap('pages.statistics.profit')
  await expect.poll(best).toEqual(['Tea', 'Milk'])
  await app.see('商品名称：Tea 销量： 9 销售额： 20.00 利润： 8.00')
})
