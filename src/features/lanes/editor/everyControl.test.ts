import { it } from 'vitest'
import { allMachineDev } from '@/deployment/devices'
import { testEveryControl } from '../../../../tests/everyControl'
import { aMachine } from '../../../../stand-in/records/machines'
import { aGoods } from '../../../../stand-in/records/goods'
import { aLane, type Lane } from '../../../../stand-in/records/lanes'

const { coffeeV, coffeeVI, coffeeVIII, iceCreamII, milkTeaI } = allMachineDev
const tea = {
  goods_id: 71,
  goods_master_id: 1,
  goods_title: 'Tea',
  goods_price: 9,
  goods_promotion_price: 6,
  goods_member_price: 4,
  channel_stock: 3,
}

it.each<[string, family: number, model: number, number: string, more?: Partial<Lane>]>([
  ['vending', 1, 1, '01'],
  ['a compartment', 1, 1, '35', { channel_style: 2, channel_stock: 0, channel_capacity: 1 }],
  ['ice cream', 3, iceCreamII, '03'],
  ['juice', 4, 10, '01'],
  ['milk tea', 5, milkTeaI, '06'],
  ['a weighing cabinet', 6, 1, '01'],
  ['coffee beans', 8, coffeeV, '03'],
  ['powder with water', 8, coffeeVI, '08'],
  ['cup lids', 8, coffeeVIII, '05'],
  ["a children's car", 9, 511, '01', { channel_cid: 'C1', channel_mid: 'K1' }],
  ['pizza', 10, 0, '01'],
  ['noodles', 13, 0, '01'],
  ['cotton candy', 14, 0, '01'],
  ['french fries', 15, 0, '01'],
  ['a sauce', 15, 0, '121'],
])('shows all saved settings when a lane is opened again: %s', async (_, family, model, name, more) => {
  const handed = {
    machine_id: 7,
    machine_dev: model,
    channel_device_type: family,
    channel_name: name,
    new_channel_name: name,
  }
  await testEveryControl(
    `/managementItem_5/channelDetail/channelDetail?channel_goods=${encodeURIComponent(JSON.stringify(handed))}`,
    {
      says: 'tips.setSuccess',
      except: ['own.ask.changeStock', 'own.ask.changeCapacity'],
      goods: [aGoods({ master_id: 1, master_title: 'Tea' })],
      machines: [aMachine({ machine_id: 7, machine_has_type: family, machine_has_dev: model })],
      lanes: { 7: [aLane({ channel_id: 7001, channel_name: name, channel_name_show: name, ...tea, ...more })] },
    },
  )
})
