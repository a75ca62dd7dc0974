// Two users edit each of these records at once. The type `TwoPeople` explains the options.
import { allMachineDev } from '@/deployment/devices'
import { drinks, plans } from '../../stand-in/records/drinks'
import { aGoods } from '../../stand-in/records/goods'
import { aLane } from '../../stand-in/records/lanes'
import { aMachine } from '../../stand-in/records/machines'
import { testConcurrentEdits } from './concurrentEdits'

/**
 * Goes into the page's URL as JSON and tells the page which lane to open. It must agree with the
 * data of the editor below: machine 7 with type 6 and device 1, and a lane named 01. The JSON
 * isn't encoded, so a value with & or # would break the query.
 */
const weighingLane = {
  machine_id: 7,
  machine_dev: 1,
  channel_device_type: 6,
  channel_name: '01',
  new_channel_name: '01',
}
/**
 * Recipe 5, the device and type 8 repeat `co_id`, `co_dev` and `co_type` of the plan below. Change
 * them in both places.
 */
const planLane = { recipe_id: 5, col_dev: allMachineDev.coffeeVIII, col_type: 8, channel_name: '15' }
/**
 * Shared by the ice cream and the cotton candy. Each adds its own `machineType`, 3 or 14, equal to
 * the `machine_has_type` of its machine. `colId` is the `collocation_id` of the drink, not a lane,
 * although the ice cream machine also has a lane 7001.
 */
const mix = { machineId: 7, machineCode: 'A7', colId: 7001 }
/**
 * `except` leaves out the "by weight" choice, so the test doesn't switch the lane away from this
 * type, for which a weight is already stored.
 */
const piece = { channel_compute_type: 2, channel_compute_weight: 100 }
/**
 * `goods_master_id` points to the goods with `master_id` 1 below, which have the same title. The
 * four prices all differ, so a value saved in the wrong price field shows up in the comparison.
 */
const priced = {
  goods_id: 71,
  goods_master_id: 1,
  goods_title: 'Tea',
  goods_cost_price: 2,
  goods_price: 90,
  goods_promotion_price: 60,
  goods_member_price: 30,
}

// No editor here uses `together`, so a control counts as the user's only if its value changes on
// screen, be it directly or along with the changed field. Ids are derived from names: filling 2
// gets lane 7000 + 2 = 7002, so the ice cream's '7002,7005' means fillings 2 and 5. Likewise lane
// '08' of the milk tea machine becomes 7008, and the drink's formula refers to it by the name 08.
// The drink of a plan is found through two keys: `recipe_id=5` selects the plan and its contents,
// and `id=50005000` equals `detail_id`.
testConcurrentEdits({
  'a lane of a weighing cabinet': {
    isDeletable: true,
    page: `/managementItem_5/channelDetail/channelDetail?channel_goods=${JSON.stringify(weighingLane)}`,
    says: 'tips.setSuccess',
    except: [
      'own.ask.changeStock', // not stored
      'own.ask.changeCapacity', // not stored
      /500g 1$/, // "by weight": once it is saved, "by the piece" needs a new weight
      'pages.goods.discountRate', // follows from the prices
    ],
    machines: [aMachine({ machine_id: 7, machine_has_type: 6, machine_has_dev: 1 })],
    goods: [aGoods({ master_id: 1, master_title: 'Tea' })],
    lanes: { 7: [aLane({ channel_id: 7001, channel_name: '01', channel_name_show: '01', ...piece, ...priced })] },
  },
  'a lane of a plan': {
    page: `/managementItem_20/channelDetail/channelDetail?channel=${JSON.stringify(planLane)}`,
    isDeletable: true,
    plans: [plans.make({ co_id: 5, co_dev: allMachineDev.coffeeVIII, co_type: 8, agent_id: 7 })],
  },
  'an ice cream': {
    page: `/managementItem_5/channelDetail/iceCreamCol?msg=${JSON.stringify({ ...mix, machineType: 3 })}`,
    isDeletable: true,
    except: ['pages.goods.goodsImg'],
    machines: [aMachine({ machine_id: 7, machine_code: 'A7', machine_has_type: 3 })],
    lanes: { 7: [...'123456'].map(n => aLane({ channel_id: 7000 + +n, goods_id: +n, goods_title: `Filling ${n}` })) },
    drinks: { 7: [drinks.make({ collocation_id: 7001, collocation_pic: '/a.png', channel_id: '7002,7005' })] },
  },
  'a cotton candy': {
    page: `/managementItem_5/channelDetail/cottonCandyCol?msg=${JSON.stringify({ ...mix, machineType: 14 })}`,
    isDeletable: true,
    except: ['pages.goods.changeGoods', 'pages.machine.modelling'], // the sugars depend on the shape
    machines: [aMachine({ machine_id: 7, machine_code: 'A7', machine_has_type: 14 })],
    drinks: { 7: [drinks.make({ collocation_id: 7001, collocation_pic: '/a.png', collocation_set: 2, out: '01,02' })] },
  },
  'a drink of a machine': {
    page: `/managementItem_5/channelDetail/mikeTeaDetail?machine_code=A7&machine_id=7&machine_type=5&machine_dev=${allMachineDev.milkTeaV}&collocate_id=7001`,
    isDeletable: true,
    except: [
      ...['pages.goods.changeGoods', 'pages.machine.copyTemperatureConfig', 'pages.machine.copySweetnessConfig'],
      'pages.goods.discountRate', // with the colleague's price, it gives another discount price
    ],
    machines: [
      aMachine({ machine_id: 7, machine_code: 'A7', machine_has_type: 5, machine_has_dev: allMachineDev.milkTeaV }),
    ],
    lanes: {
      7: ['05', '06', '08', '10'].map(name =>
        aLane({ channel_id: 7000 + +name, channel_name_show: name, goods_id: 1, goods_title: 'Tea', goods_size: 10 }),
      ),
    },
    drinks: {
      7: [
        drinks.make({
          collocation_id: 7001,
          collocation_title: 'Latte',
          cost_price: 9,
          price: 90,
          discount_price: 60,
          rate: 66,
          member_price: 30,
          formula: '[{"channel_name":"08","time":"10.00"}]', // enabling an empty drink would open a question
        }),
      ],
    },
  },
  'a drink of a plan': {
    isDeletable: true,
    page: `/managementItem_20/channelDetail/coffeeColDetail?id=50005000&recipe_id=5&col_dev=${allMachineDev.coffeeIII}&col_type=8`,
    except: [
      ...['pages.goods.changeGoods', 'pages.machine.copyTemperatureConfig', 'pages.machine.copySweetnessConfig'],
      'pages.goods.discountRate', // follows from the prices
    ],
    plans: [plans.make({ co_id: 5, co_dev: allMachineDev.coffeeIII, co_type: 8, agent_id: 7 })],
    planContents: {
      5: {
        lanes: ['05', '07', '12'].map(channel_name => ({ channel_name, goods_id: 1, goods_title: 'Tea', size: 10 })),
        drinks: [
          { detail_id: 50005000, title: 'Latte', cost_price: 9, price: 90, promotion_price: 60, member_price: 30 },
        ],
      },
    },
  },
})
