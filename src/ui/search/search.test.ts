import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { showPart } from '@kit'
import CategorySearch from './CategorySearch.vue'
import SearchBox from './SearchBox.vue'

it.each([
  ['a search box', SearchBox, {}],
  ['one with categories', CategorySearch, { categories: ['All'] }],
])('%s searches by its key, and when it has been emptied', async (_, part, given) => {
  const page = reactive({
    modelValue: '',
    placeholder: 'Name',
    ...given,
    'onUpdate:modelValue': (text: string): void => void (page.modelValue = text),
  })
  const box = await showPart(part, page)
  const searches = () => box.heard.filter(([event]) => event === 'search').map(([, text]) => text)
  await box.fill('Name', 'cola')
  expect([page.modelValue, searches()]).toEqual(['cola', []])
  await box.press('Enter')
  expect(document.activeElement).not.toBe(box.element('Name')) // the keyboard makes room for what was found
  await box.fill('Name', '')
  expect(searches()).toEqual(['cola', ''])
  page.modelValue = 'tea'
  await box.settled()
  expect(box.value('Name')).toBe('tea')
})

it('a category is chosen from its wheel', async () => {
  const page = reactive({
    categories: ['All', 'Drinks'],
    category: 0,
    'onUpdate:category': (category: number): void => void (page.category = category),
  })
  const box = await showPart(CategorySearch, page)
  await box.tap('All')
  await box.tap('Drinks')
  await box.tap('common.confirm')
  expect(page.category).toBe(1)
  await box.miss('All')
  await box.see('Drinks')
})
