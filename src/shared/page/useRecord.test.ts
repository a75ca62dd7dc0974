import { expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { showPart } from '@kit'
import type { Answer } from '@/api/operation'
import { useForm } from './useForm'
import { useReading } from './useReading'
import { useRecord } from './useRecord'

const found = <T>(value: T): Answer<T> => ({ ok: true, value, msg: '', body: undefined })
const lost = { ok: false, msg: '', body: undefined, lost: 'failed' } as const

/** Calls `make` in a component. The test answers the requests through `replies`, in any order. */
async function within<T, Made>(make: (load: () => Promise<Answer<T>>) => Made) {
  const replies: ((answer: Answer<T>) => void)[] = []
  let made!: Made
  const Part = defineComponent(() => {
    made = make(() => new Promise(resolve => replies.push(resolve)))
    return () => null
  })
  const { settled } = await showPart(Part, {})
  return { made, replies, settled }
}

it('never shows an old value, whether a load is in flight, superseded or failed', async () => {
  const { made, replies, settled } = await within<string, ReturnType<typeof useReading<string>>>(load =>
    useReading(load),
  )
  void made.read()
  replies[0]!(found('today'))
  await settled()
  expect([made.status.value, made.value.value]).toEqual(['ready', 'today'])
  void made.read()
  void made.read()
  expect(made.status.value).toBe('loading')
  replies[2]!(found('month'))
  replies[1]!(found('week'))
  await settled()
  expect(made.value.value).toBe('month')
  void made.read()
  replies[3]!(lost)
  await settled()
  expect(made.status.value).toBe('failed')
})

it("counts a load as failed if the form can't show the record", async () => {
  const { made, replies, settled } = await within<{ name: string }, ReturnType<typeof useRecord>>(load =>
    useRecord(load, ({ name }) => void name.trim()),
  )
  void made.read()
  replies[0]!(found({ name: 7 as never }))
  await settled()
  expect([made.isRead.value, made.scroll.value.status]).toEqual([false, 'failed'])
  made.scroll.value.onRetry()
  replies[1]!(found({ name: 'Cola' }))
  await settled()
  expect([made.isRead.value, made.scroll.value.status]).toEqual([true, 'ready'])
})

it('lets a load in flight end after an error, unless its reply is long overdue', async () => {
  const { made, replies, settled } = await within<string, ReturnType<typeof useRecord<string>>>(load => useRecord(load))
  vi.useFakeTimers({ toFake: ['performance'] })
  void made.read()
  vi.advanceTimersByTime(10_000)
  made.readAfterFault()
  expect(replies).toHaveLength(1)
  vi.advanceTimersByTime(10_000)
  made.readAfterFault()
  vi.useRealTimers()
  replies[1]!(found('new'))
  replies[0]!(found('old'))
  await settled()
  expect(made.value.value).toBe('new')
})

it("keeps the user's changes when a retry or pull to refresh loads the record", async () => {
  const form = useForm({ name: '', price: 0, tags: ['none'] })
  const { made, replies, settled } = await within<Partial<typeof form.values>, ReturnType<typeof useRecord>>(load =>
    useRecord(load, value => form.take(value)),
  )
  form.values.price = 5
  void made.read()
  replies[0]!(lost)
  await settled()
  expect([made.isRead.value, made.scroll.value.status]).toEqual([false, 'failed'])
  made.scroll.value.onRetry()
  replies[1]!(found({ name: 'Cola', price: 3, tags: ['cold'] }))
  await settled()
  expect(form.values).toEqual({ name: 'Cola', price: 5, tags: ['cold'] })
  form.values.tags.push('sweet')
  made.scroll.value.onRefresh()
  await expect.poll(() => replies.length).toBe(3)
  replies[2]!(found({ name: 'Cola Zero', price: 4, tags: ['cold'] }))
  await expect.poll(() => made.scroll.value.refresh).toBe(false)
  expect(form.values).toEqual({ name: 'Cola Zero', price: 5, tags: ['cold', 'sweet'] })
  expect([form.isTouched('name'), form.isTouched()]).toEqual([false, true])
})
