import { expect, it } from 'vitest'
import { openApp } from '@kit'

it('an operator sees his revenue and opens the machine list', async () => {
  const app = await openApp('pages/index/index')
  await app.see('1284.50')
  await app.tap('menu.equipmentList')
  await app.at('managementItem_2/machineList/machineList')
  expect(app.sent('/new_admin/order/total')).toMatchObject({ agent_id: '7' })
})
