/*
 * Drives the tag list and the tag editor through the app: rights, creating, renaming, choosing
 * goods and deleting. What the server received is compared as text, since the fields arrive as
 * strings.
 */
import { expect, it } from 'vitest'
import { openApp, withRights } from '@kit'
import { aTag } from '../../../../stand-in/records/goods'
import type { World } from '../../../../stand-in/world'
import { createAgain } from '../../../../tests/createAgain'

const address = 'managementItem_3/goodsTags/goodsTags'
const save = '/nomall/goods/labelSave'

/**
 * Twelve tags are more than one page of ten, so the last two need a second request.
 */
const open = (setup: Partial<World> = {}) =>
  openApp(address, {
    tags: Array.from({ length: 12 }, (_, i) => aTag({ label_id: i + 1, label_title: `Tag ${i + 1}.` })),
    ...setup,
  })

it('offers no changes without the right to edit goods', async () => {
  const app = await open(withRights(33)) // may only see goods
  await app.see('Tag 1.')
  expect([app.canTap('Tag 1.'), app.shows('own.goodsTags.addTag')]).toEqual([false, false])
})

it('creates a tag once it has a name, by default in black, and after a lost reply only if the user confirms', async () => {
  const app = await open()
  await app.tap('own.goodsTags.addTag')
  // Saving without a name only shows the hint; the name is filled in afterwards.
  await app.tap('common.save')
  await app.see('own.goodsTagDetail.tagNameTip')
  await app.fill('own.goodsTagDetail.tagName', 'Hot')
  await createAgain(save, 'common.save')
  await app.at(address)
  await app.see('Hot')
  // An id of 0 stands for a tag that doesn't exist yet.
  expect(app.sent(save)).toMatchObject({ label_id: '0', label_title: 'Hot', label_colour: '0,0,0,1' })
})

it('keeps the colour of a renamed tag, and lets the user select its goods', async () => {
  const app = await open({ tags: [aTag({ label_id: 5, label_title: 'Hot', label_colour: '255,0,0,0.5' })] })
  await app.tap('Hot')
  await app.tap('common.edit')
  // The stored opacity of 0.5 as the slider's page shows it, which proves that the colour has been
  // read before the name is changed.
  await app.see('50%')
  expect(app.sent('/nomall/goods/getLabel')).toMatchObject({ page: '0', pagesize: '0' }) // all tags
  await app.fill('own.goodsTagDetail.tagName', 'Cold')
  await app.tap('common.save')
  await app.see('Cold')
  expect(app.sent(save)).toMatchObject({ label_id: '5', label_title: 'Cold', label_colour: '255,0,0,0.5' })
  await app.at(address)
  await app.tap('Cold')
  await app.tap('pages.market.selectGoods')
  await app.at('managementItem_3/setCategoryGoods/setCategoryGoods')
  expect(app.query()).toEqual({ tag_id: '5', tag_title: 'Cold' })
})

it('keeps the new name of a tag that a colleague has renamed while the list was open', async () => {
  const app = await open({ tags: [aTag({ label_id: 5, label_title: 'Hot' })] })
  // Changed after the list has loaded, so the tapped row still says "Hot". The editor must load
  // the tag again, or saving would undo the colleague's change.
  app.world.tags[0]!.label_title = 'Spicy'
  await app.tap('Hot')
  await app.tap('common.edit')
  await app.tap('common.save')
  await app.at(address)
  expect(app.sent(save)).toMatchObject({ label_id: '5', label_title: 'Spicy' })
})

it('deletes a tag of the second page after a confirmation', async () => {
  const app = await open()
  await app.scrollTo('Tag 12.')
  // Matches "Tag 1.", "Tag 10.", "Tag 11." and "Tag 12.", so "Tag 2." vanishing shows that the
  // search has taken effect.
  await app.fill('own.goodsTagDetail.tagNameTip', 'Tag 1')
  await app.press('Enter')
  await app.miss('Tag 2.')
  await app.tap('Tag 12.')
  await app.tap('common.delete')
  await app.see('是否要删除')
  await app.tap('common.confirm')
  await app.see('tips.deleteSuccess')
  await app.miss('Tag 12.')
  // The other matches remain after the deletion.
  expect(app.shows('Tag 11.')).toBe(true)
})
