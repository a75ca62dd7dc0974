import { computed, ref } from 'vue'
import { getCargoWayList, type ChannelRecord } from '@/api/lanes'
import { orNone } from '@/api/operation'
import { t } from '@/language'
import { nav, useOnTop } from '@/navigation/pageStack'
import { stored } from '@/platform/storage'
import { editorOf } from '@/shared/drinks/editors'
import { laneSections } from '@/shared/drinks/laneSections'
import { machineName, type QueriedMachine } from '@/shared/machines/machineQuery'
import { useRecord } from '@/shared/page/useRecord'
import { toast, useLoading } from '@/ui/notice'
import { laneCopy } from './machineLanes'

/** Whether this phone no longer shows the hint about copying. */
const noTips = stored<boolean>('no_tips')

export function useMachineLanes(machine: QueriedMachine) {
  const { machine_id, machine_type, machine_dev } = machine
  const editor = editorOf('machine', machine_type, machine_dev)
  const { value, isRead, reading, failed, read, scroll } = useRecord(() =>
    orNone(getCargoWayList({ machine_id, machine_dev }), []),
  )
  const sections = computed(() => laneSections(editor, value.value ?? [], lane => lane.new_channel_name))

  const open = (lane: ChannelRecord) =>
    nav.open('managementItem_5/channelDetail/channelDetail', {
      ...(sections.value.virtual.includes(lane) && { fict: 1 }),
      channel_goods: { ...lane, machine_id, machine_dev },
      ...machineName(machine),
    })

  /** The hint about copying, and its checkbox "Don't show again". */
  const showsHint = ref(false)
  const hidesHint = ref(false)
  const isOnTop = useOnTop()
  const loading = useLoading()
  /** Reloads the lanes first, so that their current goods are copied. */
  async function chooseMachines() {
    const endLoading = loading(undefined, { mask: 'exceptBack' })
    const isCurrent = await read()
    endLoading()
    if (!isOnTop()) return
    if (!isCurrent) return toast(t('tips.loadFail'))
    const { real, virtual } = sections.value
    void nav.open('managementItem_2/machineList/mikeTeaMachine', { copy_msg: laneCopy(machine, [...real, ...virtual]) })
  }
  function copy() {
    if (noTips.read()) void chooseMachines()
    else showsHint.value = true
  }
  function confirmCopy() {
    noTips.write(hidesHint.value)
    showsHint.value = false
    void chooseMachines()
  }

  return {
    sections,
    reading,
    /** Whether the last load succeeded. */
    isKnown: computed(() => isRead.value && !failed.value),
    read,
    scroll,
    open,
    copy,
    showsHint,
    hidesHint,
    confirmCopy,
  }
}
export type MachineLanes = ReturnType<typeof useMachineLanes>
