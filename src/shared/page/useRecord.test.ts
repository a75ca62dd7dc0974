import { expect, it } from 'vitest'
import { defineComponent } from 'vue'
import { showPart } from '@kit'
import type { Answer } from '@/api/operation'
import { useRecord } from './useRecord'

const found = (value: string): Answer<string> => ({ ok: true, value, msg: '', body: undefined })
const lost: Answer<string> = { ok: false, msg: '', body: undefined, lost: 'failed' }

it('may be saved once it was read; pulled down, it is read anew and only the last reply counts', async () => {
  const replies: ((answer: Answer<string>) => void)[] = []
  const filled: string[] = []
  let record!: ReturnType<typeof useRecord<string>>
  const Part = defineComponent(() => {
    record = useRecord<string>(
      () => new Promise(resolve => replies.push(resolve)),
      value => filled.push(value),
    )
    return () => null
  })
  await showPart(Part, {})

  const first = record.read()
  replies[0]!(lost)
  expect(await first).toBe(false)
  expect(record.mayBeSaved()).toBe(false) // and reads again
  record.scroll.value.onOnrefresh()
  expect(record.scroll.value.refresh).toBe(true)
  await expect.poll(() => replies.length).toBe(3)
  replies[1]!(found('late'))
  replies[2]!(found('new'))
  await expect.poll(() => record.scroll.value.refresh).toBe(false)
  expect(filled).toEqual(['new'])
  expect(record.mayBeSaved()).toBe(true)
})
