import { it } from 'vitest'
import { keepsEveryControl } from '../../../tests/everyControl'

it('what is chosen for a goods shows when it is opened again', () =>
  keepsEveryControl('/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1', {
    says: 'tips.changeSuccess',
    except: ['pages.goods.goodsDetail'], // is written on a page of its own
  }))
