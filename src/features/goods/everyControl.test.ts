/*
 * Runs the shared test of all controls on the pages of a goods, a category and a tag. The last two
 * also compare the stored record, to see that each changed control reached its own field.
 */
import { expect, it } from 'vitest'
import { app } from '@kit'
import { aCategory, aTag } from '../../../stand-in/records/goods'
import { testEveryControl } from '../../../tests/everyControl'

// `testEveryControl` appends "9" to texts, moves sliders to their minimum, and picks the colour #123456.

it('saves and reloads every control of a goods', () =>
  testEveryControl('/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1', {
    says: 'tips.changeSuccess',
    except: ['pages.goods.goodsDetail'], // has its own page
  }))

it('saves and reloads every control of a category', async () => {
  await testEveryControl('/managementItem_3/goodsCateDetail/goodsCateDetail?cate={"cate_id":1}', {
    categories: [aCategory({ cate_id: 1, cate_title: 'Tea', cate_alias_title: 'Чай', cate_img: '/1.svg' })],
  })
  // The name of the uploaded picture is read from the stored files, since the test doesn't choose
  // it.
  const [cate_img] = Object.keys(app.world.files)
  expect(app.world.categories).toMatchObject([{ cate_title: 'Tea9', cate_alias_title: 'Чай9', cate_img }])
})

it('saves and reloads every control of a tag', async () => {
  await testEveryControl('/managementItem_3/goodsTagDetail/goodsTagDetail?tag={"label_id":5}', {
    tags: [aTag({ label_id: 5, label_title: 'Hot', label_colour: '255,0,0,0.5' })],
    button: 'common.save',
  })
  // #123456 is 18,52,86 in decimal, and the slider's minimum makes the opacity 0.
  expect(app.world.tags).toMatchObject([{ label_title: 'Hot9', label_colour: '18,52,86,0' }])
})
