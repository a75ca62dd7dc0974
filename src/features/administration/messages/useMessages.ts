import { computed, reactive, ref } from 'vue'
import { editSystem, getSystemList, msgEdit, msgRemindList, type MessageRecord } from '@/api/administration'
import { mapped } from '@/api/operation'
import { matchesSearch } from '@/domain/search'
import { question, t } from '@/language'
import { nav, onPageHide, onPageShow } from '@/navigation/pageStack'
import { checkOperatePermission } from '@/session/permission'
import { openLanes } from '@/shared/machines/openLanes'
import { afterSearch } from '@/shared/page/afterSearch'
import { useBatch } from '@/shared/page/useBatch'
import { useMarks } from '@/shared/page/useMarks'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave, type Saving } from '@/shared/page/useSave'
import { messageKinds } from './kinds'
import { shownMessage } from './shownMessage'

const none = { count: 0, untreated: 0 }

export function useMessages() {
  const kinds = messageKinds.filter(({ right }) => checkOperatePermission(right))
  const counts = ref(none)
  const list = usePagedList({
    ask: (_, tab) => kinds[tab]!.code,
    async load(page, req_type) {
      const answer = await msgRemindList({ req_type, page })
      if (answer.ok) counts.value = answer.value
      // An empty later page says nothing about the total.
      else if (answer.state === 0 && page === 1) counts.value = none
      return mapped(answer, ({ rows }) => rows)
    },
    endsOn: 20,
    idOf: message => message.id,
    keepsAll: () => batch.value,
    matches: ({ machine_title, code }, text) => [machine_title, code].some(words => matchesSearch(words, text)),
  })
  const kind = computed(() => kinds[list.tab.value])

  // The list stays as it is when the user comes back from another page.
  let covered = false
  onPageHide(() => (covered = true))
  onPageShow(() => {
    if (kind.value && (!covered || !list.isRead.value)) void list.reload()
    covered = false
  })

  const marks = useMarks<MessageRecord>(message => message.id, { among: () => list.rows.value })
  const { batch, toggleBatch } = useBatch(marks)
  const marked = computed(() => list.rows.value.filter(marks.has))
  const isAllMarked = computed(() => marks.hasAll(list.rows.value))
  const tab = computed({
    get: () => list.tab.value,
    set(chosen: number) {
      marks.clear()
      if (!kinds[chosen]!.ofMachines) list.search.value['onUpdate:modelValue']('') // these messages can't be searched
      list.tab.value = chosen
    },
  })

  const opened = reactive(new Set<string>())
  const processed = reactive(new Set<string>())
  const keyOf = ({ id }: MessageRecord) => `${kind.value!.code}-${id}`

  /** Reloads only the counts. */
  async function recount() {
    const { code } = kind.value!
    const answer = await (code === 4 ? getSystemList({ page: 1 }) : msgRemindList({ req_type: code, page: 1 }))
    if (answer.ok && kind.value!.code === code) counts.value = answer.value
  }

  const { save } = useSave()
  const change = (messages: readonly MessageRecord[], saving: Pick<Saving<void>, 'send' | 'question' | 'danger'>) =>
    save({
      rows: messages.map(keyOf),
      called: messages.length === 1 ? shownMessage(kind.value!, messages[0]!).title : undefined,
      checks: () => [!messages.length && t('own.select', [t('pages.message.msg')])],
      indicator: true,
      done: { text: t('tips.operateSuccess'), duration: 1500 },
      refused: { text: t('tips.operateError'), duration: 1500 },
      ...saving,
    })
  const idsOf = (messages: readonly MessageRecord[]) => messages.map(({ id }) => id).join(',')

  async function process(messages: readonly MessageRecord[]) {
    const { code: req_type } = kind.value!
    const id = idsOf(messages)
    const keys = messages.map(keyOf)
    const { done, unknown } = await change(messages, {
      send: () => (req_type === 4 ? editSystem({ id }) : msgEdit({ id, req_type, status: 2 })),
    })
    if (unknown) void list.reload()
    if (!done) return
    for (const key of keys) processed.add(key)
    void recount()
  }
  async function remove(messages: readonly MessageRecord[]) {
    const { code: req_type } = kind.value!
    const { done, unknown } = await change(messages, {
      question: messages.length > 1 ? t('own.several.deleteMessages', [messages.length]) : question('common.delete'),
      danger: true,
      send: () => msgEdit({ id: idsOf(messages), req_type, status: -1 }),
    })
    if (done) marks.toggleAll(messages, false) // they stay listed until the reload
    if (done || unknown) void list.reload({ changed: true })
  }

  const toggleOpen = (message: MessageRecord) => void (opened.delete(keyOf(message)) || opened.add(keyOf(message)))
  const isNew = (message: MessageRecord) => Number(message.state) === 1 && !processed.has(keyOf(message))

  /** The actions of a revenue message, which doesn't unfold. */
  const { sheet, open } = useRowActions<MessageRecord>(
    ({ date }) => date,
    message => [
      {
        title: t('common.detail'),
        run: () => nav.open('managementItem_1/revenueStatistics/revenueStatistics', { msg_time: message.date }),
      },
      isNew(message) && { title: t('pages.message.markAsRead'), run: () => process([message]) },
      { title: t('common.delete'), danger: true, run: () => remove([message]) },
    ],
    row => row.id,
  )

  return {
    ...list,
    kinds,
    kind,
    tab,
    counts,
    batch,
    toggleBatch,
    marks,
    isAllMarked,
    markAll: afterSearch(list.scroll, () => marks.toggleAll(list.rows.value, !isAllMarked.value)),
    marked,
    isNew,
    isOpen: (message: MessageRecord) => opened.has(keyOf(message)),
    open: (message: MessageRecord) => (kind.value!.code === 1 ? open(message) : toggleOpen(message)),
    sheet,
    openLanes: (message: MessageRecord) => openLanes({ ...message, machine_code: message.code }, 'fill'),
    process,
    processMarked: afterSearch(list.scroll, () => batch.value && process(marked.value)),
    removeMarked: afterSearch(list.scroll, () => batch.value && remove(marked.value)),
  }
}
