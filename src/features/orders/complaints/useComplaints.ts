import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { changeComplaintStatus, getComplaintList, type ComplaintRecord } from '@/api/administration'
import { t } from '@/language'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave, type Saving } from '@/shared/page/useSave'
import { dayFields, dayRow } from '@/shared/period/days'

const nameOf = ({ member_name, content }: ComplaintRecord) => member_name || content

export function useComplaints() {
  const list = usePagedList({
    filter: () => [dayRow()],
    /** `style` is the tab's index: 0 lists all complaints, 1 those neither answered nor ignored. */
    ask: (keyword, style, days) => ({ style, keyword, ...dayFields(days) }),
    load: (page, asked) => getComplaintList({ ...asked, page }),
    endsOn: 'empty',
    idOf: complaint => complaint.id,
  })
  void list.reload()

  const { save } = useSave({ may: 'complaintHandle' })
  /** The complaint that is being answered, and the answer. */
  const answering = shallowRef<ComplaintRecord>()
  const reply = ref('')
  function closeReply() {
    answering.value = undefined
    reply.value = ''
  }

  let timer: ReturnType<typeof setTimeout> | undefined
  onBeforeUnmount(() => clearTimeout(timer))
  async function handle(
    complaint: ComplaintRecord,
    saving: Pick<Saving<void>, 'indicator' | 'send' | 'checks' | 'question'>,
  ) {
    const saved = await save({
      called: nameOf(complaint),
      rows: [complaint.id],
      indicator: true,
      done: { text: t('tips.operateSuccess') },
      ...saving,
    })
    if (saved.done && answering.value === complaint) closeReply()
    if (saved.done || saved.unknown) timer = setTimeout(() => void list.reload(), 1500)
  }
  const answer = () =>
    handle(answering.value!, {
      indicator: 'mask',
      checks: () => [!reply.value && t('pages.complaint.pleaseInputSolveContent')],
      send: () => changeComplaintStatus({ id: answering.value!.id, state: 1, detail: reply.value }),
    })
  const ignore = (complaint: ComplaintRecord) =>
    handle(complaint, {
      question: t('pages.complaint.complaintTip'),
      send: () => changeComplaintStatus({ id: complaint.id, state: 2, detail: '' }),
    })

  const { sheet, openerOf } = useRowActions<ComplaintRecord>(
    nameOf,
    complaint => [
      { title: t('pages.complaint.deal'), right: 'complaintHandle', run: () => (answering.value = complaint) },
      // Ignoring a complaint deletes its answer.
      String(complaint.state) === '0' && {
        title: t('pages.complaint.ignore'),
        right: 'complaintHandle',
        run: () => ignore(complaint),
      },
    ],
    row => row.id,
  )
  return { ...list, answering, reply, answer, closeReply, sheet, openerOf }
}
