import { describe, expect, it } from 'vitest'
import { reactive } from 'vue'
import { showPart } from '@kit'
import CheckBar from './CheckBar.vue'
import InputSearch from './InputSearch.vue'
import MySearch from './MySearch.vue'
import TopSearch from './TopSearch.vue'

const field = () => document.querySelector<HTMLInputElement>('[type=search]')!

describe('every change and the search key are reported with the whole text', () => {
  it.each([
    ['MySearch', MySearch, { tips: 'Name' }, 'update:search', 'search'],
    ['InputSearch', InputSearch, { placeholder_text: 'Name' }, 'handleSearchInput', 'handleSearch'],
    ['TopSearch', TopSearch, { placeholder_text: 'Name' }, 'handleSearchInput', 'handleSearch'],
  ])('%s', async (_, part, given, changed, sought) => {
    const box = await showPart(part, given)
    field().focus()
    await box.press('Enter')
    await box.fill('Name', 'cola')
    await box.press('Enter')
    expect(box.heard).toEqual([
      [sought, ''],
      [changed, 'cola'],
      [sought, 'cola'],
    ])
    expect(document.activeElement).not.toBe(field()) // the keyboard makes room for what was found
  })
})

it('MySearch never takes its text back from the page', async () => {
  const page = reactive({ search: 'old', tips: 'Name' })
  const box = await showPart(MySearch, page)
  expect(field().value).toBe('')
  await box.fill('Name', 'cola')
  page.search = ''
  page.tips = 'Another name'
  await box.settled()
  expect(field().value).toBe('cola')
})

it("InputSearch shows the page's text while there is one, else what was typed", async () => {
  const page = reactive({ searchValue: '', placeholder_text: 'Name' })
  const box = await showPart(InputSearch, page)
  await box.fill('Name', 'cola')
  page.searchValue = 'tea'
  await box.settled()
  expect(field().value).toBe('tea')
  page.searchValue = ''
  await box.settled()
  expect(field().value).toBe('cola')
})

it('TopSearch begins with the first category and reports the chosen one', async () => {
  const box = await showPart(TopSearch, { search_arr: ['All', 'Drinks'] })
  await box.tap('All')
  await box.tap('Drinks')
  await box.tap('common.confirm')
  expect(box.heard).toEqual([['hanleSearchChange', 1]])
  await box.miss('All')
  await box.see('Drinks')
})

describe('the check bar', () => {
  const given = { showCheck: true, title: 'Chosen', num: 3, total: '10', rightBtn: true }
  const box = () => document.querySelector<HTMLInputElement>('[type=checkbox]')!

  it('counts, selects all or none, and opens the filter', async () => {
    const bar = await showPart(CheckBar, given)
    await bar.see('Chosen (3/10)')
    await bar.tap('common.selectAll')
    await bar.tap('common.selectAll')
    await bar.tap('own.filter')
    expect(bar.heard).toEqual([['check', true], ['check', false], ['onopen']])
  })

  it('is kept in step by the page, without an event', async () => {
    const bar = await showPart(CheckBar, given)
    const exposed = bar.part() as unknown as { checkAll: boolean }
    exposed.checkAll = true
    await bar.settled()
    expect(box().checked).toBe(true)
    await bar.tap('common.selectAll')
    expect(bar.heard).toEqual([['check', false]])
  })

  it('shows no tick that the page took back at once', async () => {
    const bar = await showPart(CheckBar, {
      ...given,
      onCheck: () => Object.assign(bar.part(), { checkAll: false }),
    })
    await bar.tap('common.selectAll')
    expect(box().checked).toBe(false)
  })

  it('can be hidden, and has only what the page wants', async () => {
    const bar = await showPart(CheckBar, { title: 'Chosen' })
    expect([bar.shows('common.selectAll'), box(), document.querySelector('.count-filter')]).toEqual([false, null, null])
    bar.part().hide!()
    await bar.miss('Chosen')
    bar.part().show!()
    await bar.see('Chosen')
  })
})
