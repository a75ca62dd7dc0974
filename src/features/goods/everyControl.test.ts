import { it } from 'vitest'
import type { PagePath } from '@/navigation/pages'
import { keepsEveryControl } from '../../../tests/everyControl'

it.each<[string, PagePath, says: string, except?: string[]]>([
  [
    'a goods',
    '/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1',
    'tips.changeSuccess',
    ['pages.goods.goodsDetail'], // is written on a page of its own
  ],
  ['a category', '/managementItem_3/goodsCateDetail/goodsCateDetail?cate={"cate_id":1}', 'tips.operateSuccess'],
])('what is chosen for %s shows when it is opened again', (_, address, says, except = []) =>
  keepsEveryControl(address, { says, except }),
)
