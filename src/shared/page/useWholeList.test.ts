import { expect, it } from 'vitest'
import { defineComponent } from 'vue'
import { showPart } from '@kit'
import { useWholeList } from './useWholeList'

it('filters a whole list by tab and search text, also after a reload', async () => {
  let loads = 0
  let list!: ReturnType<typeof useWholeList<string>>
  const Part = defineComponent(() => {
    list = useWholeList<string>({
      load: async () => ({ ok: true, value: ['cold cola', 'cold tea', 'hot tea'], msg: '', body: (loads += 1) }),
      matches: (row, text) => row.includes(text),
      inTab: (row, tab) => row.startsWith(tab ? 'hot' : 'cold'),
    })
    return () => null
  })
  await showPart(Part, {})
  await list.reload()
  const type = (text: string) => list.search.value['onUpdate:modelValue'](text)
  type('tea')
  expect(list.rows.value).toHaveLength(2) // typing alone doesn't search
  list.search.value.onSearch()
  expect(list.rows.value).toEqual(['cold tea'])
  list.tab.value = 1
  expect(list.rows.value).toEqual(['hot tea'])
  await list.reload()
  expect([list.rows.value, loads]).toEqual([['hot tea'], 2])
  list.scroll.value.onClear()
  list.tab.value = 0
  expect([list.rows.value, list.search.value.modelValue]).toEqual([['cold cola', 'cold tea'], ''])
})
