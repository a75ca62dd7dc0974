import { onBeforeUnmount, ref } from 'vue'
import { changeComplaintStatus, getComplaintList, type ComplaintRecord } from '@/api/administration'
import type { Id } from '@/api/records'
import { t } from '@/language'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave, type Saving } from '@/shared/page/useSave'
import { dayFields, dayRow } from '@/shared/period/days'

const nameOf = ({ member_name, content }: ComplaintRecord) => member_name || content

/** What customers complain about, and how it is answered. */
export function useComplaints() {
  const list = usePagedList({
    filter: () => [dayRow()],
    /** Tab 1: those that nobody has answered. */
    ask: (keyword, style, days) => ({ style, keyword, ...dayFields(days) }),
    load: (page, asked) => getComplaintList({ ...asked, page }),
    endsOn: 'empty',
    idOf: complaint => complaint.id,
  })
  void list.reload()

  const { save } = useSave({ may: 'complaintHandle' })
  /** The complaint that is being answered, and the answer. */
  const answering = ref<Id>()
  const reply = ref('')
  function closeReply() {
    answering.value = undefined
    reply.value = ''
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => clearTimeout(timer))
  async function handle(saving: Pick<Saving<void>, 'called' | 'send' | 'checks' | 'question'>) {
    const saved = await save({ indicator: 'mask', done: { text: t('tips.operateSuccess') }, ...saving })
    if (saved.done) closeReply()
    if (saved.done || saved.unknown) timer = setTimeout(() => void list.reload(), 1500)
  }
  const answer = () =>
    handle({
      checks: () => [!reply.value && t('pages.complaint.pleaseInputSolveContent')],
      send: () => changeComplaintStatus({ id: answering.value, state: 1, detail: reply.value }),
    })
  const ignore = (complaint: ComplaintRecord) =>
    handle({
      called: nameOf(complaint),
      question: t('pages.complaint.complaintTip'),
      send: () => changeComplaintStatus({ id: complaint.id, state: 2, detail: '' }),
    })

  const { sheet, openerOf } = useRowActions<ComplaintRecord>(
    nameOf,
    complaint => [
      { title: t('pages.complaint.deal'), right: 'complaintHandle', run: () => (answering.value = complaint.id) },
      { title: t('pages.complaint.ignore'), right: 'complaintHandle', run: () => ignore(complaint) },
    ],
    row => row.id,
  )
  return { ...list, answering, reply, answer, closeReply, sheet, openerOf }
}
