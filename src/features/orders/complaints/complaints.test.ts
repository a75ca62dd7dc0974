import { expect, it } from 'vitest'
import { defineComponent, h, provide } from 'vue'
import { openApp, showPart } from '@kit'
import { entries, entryKey } from '@/navigation/pageStack'
import { useComplaints } from './useComplaints'

const list = 'managementItem_15/complaint/list'
const asked = '/new_admin/complaint/list'

it('complaints show how they stand, and the tab asks for those that wait', async () => {
  const app = await openApp(list)
  for (const text of ['付款后没有出货', 'pages.complaint.applet', 'pages.message.untreated']) await app.see(text)
  await app.tap('pages.message.untreated')
  expect(app.sent(asked)).toMatchObject({ style: '1' })
  await app.miss('pages.message.processed')
  await app.tap('付款后没有出货') // nobody may answer them yet
  expect(app.shows('common.cancel')).toBe(false)
})

it('a complaint whose kind and state nobody knows has no name for them', async () => {
  const row = { id: 1, member_id: 2, member_name: 'Li', mobile: '', content: 'No cup', detail: '', create_date: '' }
  const replies = { [asked]: () => ({ state: 1, data: { list: [{ ...row, type: null, state: null }], count: 1 } }) }
  const app = await openApp(list, { replies })
  await app.see('No cup')
  expect(app.rows()).toEqual([expect.stringMatching(/^– 会员ID.*投诉类型： –/)])
})

it('an answer is needed, sent once, and the list is read again', async () => {
  await openApp('profile/bank/bank')
  let complaints!: ReturnType<typeof useComplaints>
  const Part = defineComponent(() => {
    complaints = useComplaints()
    return () => null
  })
  const app = await showPart(
    defineComponent(() => {
      provide(entryKey, entries.at(-1)!)
      return () => h(Part)
    }),
    {},
  )
  complaints.answering.value = 1
  await complaints.answer()
  await app.see('pages.complaint.pleaseInputSolveContent')
  complaints.reply.value = '已退款'
  const before = app.requests(asked).length
  await complaints.answer()
  expect(app.requests('/new_admin/complaint/cope').map(({ fields }) => fields)).toMatchObject([
    { id: '1', state: '1', detail: '已退款' },
  ])
  expect([complaints.answering.value, complaints.reply.value]).toEqual([undefined, ''])
  await expect.poll(() => app.requests(asked).length).toBe(before + 1)
})
