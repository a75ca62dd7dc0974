import { computed, ref, watch, type Ref } from 'vue'
import { t } from '@/language'
import { useMarks } from '@/shared/page/useMarks'
import { toast } from '@/ui/notice'

interface Marking<Lane> {
  nameOf: (lane: Lane) => string
  /** Whether "select all" ignores the lane. */
  isApart?: (lane: Lane) => boolean
}

/** Sets several lanes or trays of a template at once. At first, all are selected. */
export function useLaneBatch<Lane>(lanes: Ref<readonly Lane[]>, { nameOf, isApart = () => false }: Marking<Lane>) {
  /** The deselected lanes. */
  const leftOut = useMarks(nameOf)
  const isMarked = (lane: Lane) => !leftOut.has(lane)
  const marked = computed(() => lanes.value.filter(isMarked))
  const together = computed(() => lanes.value.filter(lane => !isApart(lane)))
  const isAllMarked = computed(() => together.value.every(isMarked))
  // A lane that is removed and added again is selected.
  watch(lanes, now => {
    const names = new Set(now.map(nameOf))
    leftOut.toggleAll(
      leftOut.rows([]).filter(lane => !names.has(nameOf(lane))),
      false,
    )
  })

  const isSetting = ref(false)
  return {
    isMarked,
    marked,
    isAllMarked,
    toggleMark: leftOut.toggle,
    markAll: (all: boolean) => leftOut.toggleAll(together.value, !all),
    isSetting,
    open() {
      if (marked.value.length) isSetting.value = true
      else toast(t('pages.machine.pleaseSelectChannel'), { duration: 2000 })
    },
    /** Sets the selected lanes, and deselects them, since the next batch is for other lanes. */
    set(to: (lane: Lane) => Lane) {
      const chosen = marked.value
      lanes.value = lanes.value.map(lane => (isMarked(lane) ? to(lane) : lane))
      leftOut.toggleAll(chosen, true)
      isSetting.value = false
    },
  }
}
