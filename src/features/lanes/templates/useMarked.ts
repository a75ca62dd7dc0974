import { computed, ref, type Ref } from 'vue'
import { t } from '@/language'
import { toast } from '@/ui/notice'

/** The marked lanes or trays of a template, which are set together in a popup. */
export function useMarked<Lane extends { checked: boolean }>(lanes: Readonly<Ref<readonly Lane[]>>) {
  const marked = computed(() => lanes.value.filter(lane => lane.checked))
  const isSetting = ref(false)
  function open() {
    if (marked.value.length) isSetting.value = true
    else toast(t('pages.machine.pleaseSelectChannel'), { duration: 2000 })
  }
  return { marked, isSetting, open }
}
