/*
 * Tests the search over goods that are added in two batches. Each step chooses a category or a
 * text and then reads the titles from the shared list, so the order of the steps matters.
 */
import { expect, it } from 'vitest'
import { searchGoods } from './searchGoods'

const goods = () => {
  const found = searchGoods<{ goods_title: string; master_title?: string; goods_cate: string; checked?: boolean }>(
    () => ['all', 'drinks', 'sweets', 'toys'],
  )
  found.add([
    { goods_title: 'Cola', goods_cate: 'drinks' },
    { goods_title: 'Bar', master_title: 'Cola bar', goods_cate: 'sweets' },
  ])
  found.add([{ goods_title: 'Tea', goods_cate: 'drinks' }])
  return { ...found, titles: () => found.goods_list.value.map(one => one.goods_title) }
}

it('goods are found by category or by text, each from all of them', () => {
  const { hanleSearchChange, handleSearch, handleSearchInput, titles } = goods()
  // The number is an index into the categories: 1 is "drinks", which spans both batches.
  hanleSearchChange(1)
  expect(titles()).toEqual(['Cola', 'Tea'])
  // "Bar" matches through its `master_title`, and although it is a sweet: the text replaces the
  // category chosen before.
  handleSearch('Cola')
  expect(titles()).toEqual(['Cola', 'Bar'])
  handleSearch('')
  handleSearchInput('Co')
  expect(titles()).toEqual(['Cola', 'Bar'])
  handleSearchInput('')
  expect(titles()).toHaveLength(3)
  hanleSearchChange(3)
  expect(titles()).toEqual([])
  // The index may also be a string; "0" brings back all three goods.
  hanleSearchChange('0')
  expect(titles()).toHaveLength(3)
})

it('marks on shown goods end with the next choice', () => {
  const { hanleSearchChange, goods_list } = goods()
  goods_list.value[0]!.checked = true
  hanleSearchChange(0)
  expect(goods_list.value.some(one => one.checked)).toBe(false)
})
