import { describe, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { showPart } from '@kit'
import CategorySearch from './CategorySearch.vue'
import SearchBox from './SearchBox.vue'

describe.each([
  ['a search box', SearchBox, {}],
  ['a search box with categories', CategorySearch, { categories: ['All'] }],
])('%s', (_, part, given) => {
  async function open() {
    const page = reactive({
      modelValue: '',
      lastSearch: '',
      placeholder: 'Name',
      ...given,
      'onUpdate:modelValue': (text: string): void => void (page.modelValue = text),
      onSearch: (text: string): void => void (page.lastSearch = text),
    })
    const box = await showPart(part, page)
    return { page, box, searches: () => box.heard.filter(([event]) => event === 'search').map(([, text]) => text) }
  }

  it('searches on the search key and when emptied', async () => {
    const { page, box, searches } = await open()
    await box.fill('Name', 'cola')
    expect([page.modelValue, searches()]).toEqual(['cola', []])
    await box.press('Enter')
    expect(document.activeElement).not.toBe(box.element('Name')) // so the keyboard closes
    await box.fill('Name', '')
    expect(searches()).toEqual(['cola', ''])
    page.modelValue = 'tea'
    await box.settled()
    expect(box.value('Name')).toBe('tea')
  })

  it('searches for changed text when the user leaves the box or closes the keyboard', async () => {
    const { box, searches } = await open()
    const height = vi.spyOn(visualViewport!, 'height', 'get')
    const become = (px: number) => {
      height.mockReturnValue(px)
      visualViewport!.dispatchEvent(new Event('resize'))
    }
    become(500)
    await box.fill('Name', 'lemon tea ')
    become(550) // the keyboard has only hidden its row of suggestions
    expect([box.value('Name'), searches()]).toEqual(['lemon tea ', []])
    become(844)
    expect(searches()).toEqual(['lemon tea'])
    await box.fill('Name', ' lemon tea') // only a space differs
    await box.press('Tab')
    await box.fill('Name', 'milk')
    await box.press('Tab')
    await expect.poll(searches).toEqual(['lemon tea', 'milk'])
    height.mockRestore()
  })
})

it.each([
  ['138 0013 8000', '13800138000'],
  ['DD 0000 0035 27 ', 'DD0000003527'],
  ['Hall 12345678', 'Hall 12345678'],
  ['7 up 330', '7 up 330'],
])('searches for a pasted "%s" as "%s"', async (typed, lastSearch) => {
  const box = await showPart(SearchBox, { lastSearch: '', placeholder: 'Name' })
  await box.fill('Name', typed)
  await box.press('Enter')
  expect(box.heard.at(-1)).toEqual(['search', lastSearch])
  expect(box.value('Name')).toBe(typed)
})

it('selects a category in the picker', async () => {
  const page = reactive({
    categories: ['All', 'Drinks'],
    category: 0,
    lastSearch: '',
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
