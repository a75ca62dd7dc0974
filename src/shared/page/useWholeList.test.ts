import { expect, it } from 'vitest'
import { defineComponent } from 'vue'
import { showPart } from '@kit'
import { useWholeList } from './useWholeList'

it('tab and search narrow the loaded rows together; a cleared search loads them anew', async () => {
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
  const { settled } = await showPart(Part, {})
  await list.reload()
  list.search('tea')
  expect(list.rows.value).toEqual(['cold tea'])
  list.tab.value = 1
  expect(list.rows.value).toEqual(['hot tea'])
  list.tab.value = 0
  list.typed('te') // counts only when it is confirmed
  expect([list.rows.value, loads]).toEqual([['cold tea'], 1])
  list.typed('')
  await settled()
  expect([list.rows.value, loads]).toEqual([['cold cola', 'cold tea'], 2])
})
