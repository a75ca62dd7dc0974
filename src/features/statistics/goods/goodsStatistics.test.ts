import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { anOrder } from '../../../../stand-in/records/sales'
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
