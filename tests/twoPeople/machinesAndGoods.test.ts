// Two users edit each of these records at once. The type `TwoPeople` explains the options.
import { aCategory, aGoods, aTag } from '../../stand-in/records/goods'
import { templates } from '../../stand-in/records/templates'
import { testConcurrentEdits } from './concurrentEdits'

/**
 * Makes a lane whose id and displayed id are the same, so lanes of one template need different
 * names.
 */
const lane = (name: string) => ({ channel_id: name, channel_id_show: name, channel_style: 1, channel_capacity: 5 })
/**
 * Both template editors open `formwork_id=11`, which is this `temp_id`. The weighing cabinet
 * spreads it into a new object and adds its own fields, so the plain template stays unchanged. Its
 * `temp_a_stock_num` of 2 agrees with the two lanes here.
 */
const template = { temp_id: 11, temp_name: 'Two', temp_channel_new: [lane('01'), lane('02')] }

testConcurrentEdits({
  'a category': {
    page: '/managementItem_3/goodsCateDetail/goodsCateDetail?cate={"cate_id":1}',
    isDeletable: true,
    categories: [aCategory({ cate_id: 1, cate_title: 'Tea', cate_img: '/pictures/papers/front.svg' })],
  },
  'a tag': {
    page: '/managementItem_3/goodsTagDetail/goodsTagDetail?tag={"label_id":5}',
    isDeletable: true,
    button: 'common.save',
    tags: [aTag({ label_id: 5, label_title: 'Hot', label_colour: '255,0,0,0.5' })],
  },
  'some goods': {
    isDeletable: true,
    page: '/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1',
    says: 'tips.changeSuccess',
    except: ['pages.goods.goodsDetail'],
    goods: [
      aGoods({
        master_id: 1,
        master_cost_price: 5,
        master_price: 50,
        master_promotion_price: 30,
        master_member_price: 10,
      }),
    ],
  },
  "a machine's information": {
    page: '/managementItem_2/setMachineMessage/setMachineMessage?machine_id=102&machine_type=2',
    says: 'tips.changeSuccess',
    except: ['pages.machine.location'],
  },
  "a machine's parameters": {
    page: '/managementItem_2/paraMessage/paraMessage?machine_message={"machine_code":"860921043","machine_type":1}',
    says: 'tips.setSuccess',
  },
  "a machine's game": {
    page: '/managementItem_2/gameSetting/gameSetting?machine_code=860921043&machine_id=43',
    says: 'tips.setSuccess',
    together: [/保底|概率/],
  },
  'a lane template': {
    isDeletable: true,
    page: '/managementItem_5/formworkDetail/formworkDetail?type=1&formwork_id=11',
    except: ['B 柜', /货道号|通道号/], // a tab, and checkboxes that aren't stored
    templates: [templates.make(template)],
  },
  "a weighing cabinet's template": {
    isDeletable: true,
    page: '/managementItem_5/formworkDetail/weighFormwork?formwork_id=11',
    except: [
      'pages.machine.doorLock', // replaces the fields that count the trays
      /号 1$/, // checkboxes, which aren't stored
      /^03号/, // only one of the two users has this tray
    ],
    templates: [templates.make({ ...template, temp_type_id: 6, temp_a_door_lock: 1, temp_a_stock_num: 2 })],
  },
})
