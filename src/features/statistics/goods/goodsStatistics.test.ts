import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { anOrder } from '../../../../stand-in/records/sales'
import { list } from '../../../../stand-in/answer'
import { timeAgo } from '../../../../stand-in/clock'

const page = 'managementItem_1/goodsStatistics/goodsStatistics'
const rows = '/new_admin/good/static'

it('a category narrows the goods and their report; sorting asks for the same again', async () => {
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
  const firstPages = () => app.requests(rows).flatMap(({ fields }) => (fields.page === '1' ? [fields] : []))
  const [, asked] = firstPages()
  expect(asked).toMatchObject({ cate_id: String(milk!.master_cate) })

  await app.tap('pages.statistics.salesVolume')
  expect(firstPages().slice(2)).toEqual([asked])

  await app.tap('common.downloadReport')
  await app.see('common.copy')
  expect(app.sent('/new_admin/good/export')).toMatchObject({ cate_id: String(milk!.master_cate) })
})

it('a column puts all goods in its order, also those that were not read yet', async () => {
  const sold = (goods_title: string, pay_goods_number: number, profit: string) => ({
    ...{ goods_title, pay_goods_number, profit, goods_image: '', pay_money: '0' },
  })
  const pages = [[sold('Tea', 9, '10.5'), sold('Milk', 8, '9')], [sold('Cake', 2, '20')]]
  const app = await openApp(page, { replies: { [rows]: ({ fields }) => list(pages[Number(fields.page) - 1] ?? []) } })
  const shown = () => [...document.querySelectorAll('.page:not(.under) .name')].map(name => name.textContent.slice(5))
  await expect.poll(shown).toEqual(['Tea', 'Milk', 'Cake'])
  await app.tap('pages.statistics.profit')
  await expect.poll(shown).toEqual(['Cake', 'Tea', 'Milk'])
  await app.tap('pages.statistics.profit')
  await expect.poll(shown).toEqual(['Milk', 'Tea', 'Cake'])
  await app.tap('components.select.thisWeek')
  await expect.poll(shown).toEqual(['Milk', 'Tea', 'Cake'])
})
