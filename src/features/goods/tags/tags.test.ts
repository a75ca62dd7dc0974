import { afterEach, expect, it } from 'vitest'
import { pagesCovered } from '@/navigation/overlays'
import { openApp, type Story } from '@kit'
import { store } from '@/session/store'
import { aTag } from '../../../../stand-in/records/goods'

const address = 'managementItem_3/goodsTags/goodsTags'
const save = '/nomall/goods/labelSave'

/** The server's rights of the page from which the tags were opened. */
function withTagRights() {
  const keys = ['createLabel', 'editLabel', 'labelNameAddToCommodity', 'labelNameDeleteLabel']
  const children = keys.map((rule_key, i) => ({
    rule_id: i + 3,
    rule_key,
    rule_action: `${rule_key}.zh`,
    rule_action_us: rule_key,
  }))
  store.pushRule([{ rule_id: 1, rule_key: 'goods', children: [{ rule_id: 2, rule_key: 'tags', children }] }])
  store.setNowManagement('tags')
  store.pushRuleIds(0)
}
afterEach(() => {
  store.pushRule([])
  store.setNowManagement('')
})
const open = async (story: Story = {}) => {
  const app = await openApp('/profile/bank/bank', {
    tags: Array.from({ length: 12 }, (_, i) => aTag({ label_id: i + 1, label_title: `Tag ${i + 1}.` })),
    ...story,
  } as Story)
  withTagRights()
  await app.relaunch(address)
  return app
}

it('without rights the tags can only be seen', async () => {
  const app = await openApp(address, { tags: [aTag({ label_title: 'New' })] })
  await app.tap('New')
  expect(pagesCovered.value).toBe(false)
  expect(app.shows('own.goodsTags.addTag')).toBe(false)
})

it('a new tag is black until another colour is chosen', async () => {
  const app = await open()
  await app.tap('own.goodsTags.addTag')
  await app.tap('common.save')
  await app.see('own.goodsTagDetail.tagNameTip')
  await app.fill('own.goodsTagDetail.tagName', 'Hot')
  await app.tap('common.save')
  await app.at(address)
  await app.see('Hot')
  expect(app.sent(save)).toMatchObject({ label_id: '0', label_title: 'Hot', label_colour: '0,0,0,1' })
})

it('a tag is changed, keeps its colour, and leads to its goods', async () => {
  const app = await open({ tags: [aTag({ label_id: 5, label_title: 'Hot', label_colour: '255,0,0,0.5' })] } as Story)
  await app.tap('Hot')
  await app.tap('editLabel.zh')
  await app.see('50%')
  await app.fill('own.goodsTagDetail.tagName', 'Cold')
  await app.tap('common.save')
  await app.see('Cold')
  expect(app.sent(save)).toMatchObject({ label_id: '5', label_title: 'Cold', label_colour: '255,0,0,0.5' })
  await app.at(address)
  await app.tap('Cold')
  await app.tap('labelNameAddToCommodity.zh')
  await app.at('managementItem_3/setCategoryGoods/setCategoryGoods')
  expect(app.query()).toEqual({ tag_id: '5' })
})

it('a tag keeps the name that it got while the list lay open', async () => {
  const app = await open({ tags: [aTag({ label_id: 5, label_title: 'Hot' })] } as Story)
  app.world.tags[0]!.label_title = 'Spicy'
  await app.tap('Hot')
  await app.tap('editLabel.zh')
  await app.tap('common.save')
  await app.at(address)
  expect(app.sent(save)).toMatchObject({ label_id: '5', label_title: 'Spicy' })
})

it('a tag is deleted after the question', async () => {
  const app = await open()
  await app.tap('Tag 2.')
  await app.tap('labelNameDeleteLabel.zh')
  await app.see('是否确认删除Tag 2.？')
  await app.tap('common.confirm')
  await app.see('tips.deleteSuccess')
  await app.miss('Tag 2.')
})
