import { computed, shallowRef } from 'vue'
import { getChannelDetail, type ChannelDetail } from '@/api/lanes'
import type { Answer } from '@/api/operation'
import { phrase, question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import { oneLane, severalLanes, withDetail, type HandedLane, type LaneBatchSelection } from './editedLanes'
import { faultOf, fieldOf, unbound } from './laneFault'
import { formOfLane, formOfLanes, withEdits } from './laneForm'
import { partsOf } from './laneParts'
import { isSauce, savesOf } from './laneSaves'

/** The lane that the address holds, or several that get the same goods. */
export function useLaneEditor() {
  const query = usePageQuery()
  const handed = query.json<HandedLane>('channel_goods')
  const batch = query.json<LaneBatchSelection>('batch')
  const isVirtual = query.number('fict') === 1

  const lanes = shallowRef(batch && severalLanes(batch))
  const form = shallowRef(lanes.value && formOfLanes(lanes.value))
  /** The form before the user changed it. */
  const start = shallowRef(form.value)

  /** Without a reply nothing can be saved; after a refusal the lane is edited as it was handed over. */
  async function load(): Promise<Answer<ChannelDetail | undefined>> {
    const answer = await getChannelDetail({ channel_id: handed?.channel_id, goods_id: handed?.channel_goods_id })
    return answer.ok || answer.lost ? answer : { ...answer, ok: true, value: undefined }
  }
  const { isRead, read, scroll } = useRecord(load, detail => {
    const lane = withDetail(handed!, detail)
    lanes.value = oneLane(lane, isVirtual)
    const came = formOfLane(lanes.value, lane)
    form.value = form.value ? withEdits(came, form.value, start.value!) : came
    start.value = came
  })
  if (handed) void read()

  const { save, faults, maySave } = useSave({ may: ['channelList', 'recipeList'] })
  /** The last save failed, yet a part of it may have been kept: a lane that was empty has goods now. */
  let isStale = false
  async function send(): Promise<Answer<void>> {
    if (handed && isStale && !(await read())) return { ok: false, msg: '', body: undefined, lost: 'failed' }
    isStale = true
    let answer: Answer<void> | undefined
    for (const request of savesOf(lanes.value!, form.value!, start.value!)) {
      answer = await request()
      if (!answer.ok) break
    }
    return answer!
  }
  async function confirm() {
    const fault = faultOf(lanes.value!, form.value!, start.value!)
    const text = fault && phrase(...[fault].flat())
    const at = fault && fieldOf(fault)
    await save({
      checks: [text && at ? { text, at } : text],
      question: question('common.change'),
      indicator: true,
      send,
      done: t('tips.setSuccess'),
      refused: phrase(...unbound),
      backAfter: isSauce(lanes.value!) ? 1000 : 700,
    })
  }

  return {
    lanes,
    form,
    parts: computed(() => (lanes.value && form.value ? partsOf(lanes.value, form.value) : [])),
    canSave: computed(() => maySave.value && (Boolean(batch) || isRead.value)),
    // Nothing is read of several lanes.
    scroll: computed(() => (handed ? scroll.value : {})),
    faults,
    confirm,
  }
}
