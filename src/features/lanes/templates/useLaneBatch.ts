import { computed, ref, watch, type Ref } from 'vue'
import { t } from '@/language'
import { useMarks } from '@/shared/page/useMarks'
import { toast } from '@/ui/notice'

interface Marking<Lane> {
  nameOf: (lane: Lane) => string
  /** Lanes that the box above all of them leaves alone. */
  isApart?: (lane: Lane) => boolean
}

/** The lanes or trays of a template that are set together in a popup: all but those that the user leaves out. */
export function useLaneBatch<Lane>(lanes: Ref<readonly Lane[]>, { nameOf, isApart = () => false }: Marking<Lane>) {
  const leftOut = useMarks(nameOf)
  const isMarked = (lane: Lane) => !leftOut.has(lane)
  const marked = computed(() => lanes.value.filter(isMarked))
  const together = computed(() => lanes.value.filter(lane => !isApart(lane)))
  const isAllMarked = computed(() => together.value.every(isMarked))
  // One that is taken out is marked when it comes back.
  watch(lanes, now => {
    const names = new Set(now.map(nameOf))
    leftOut.turnAll(
      leftOut.rows([]).filter(lane => !names.has(nameOf(lane))),
      false,
    )
  })

  const isSetting = ref(false)
  return {
    isMarked,
    marked,
    isAllMarked,
    turnMark: leftOut.turn,
    markAll: (all: boolean) => leftOut.turnAll(together.value, !all),
    isSetting,
    open() {
      if (marked.value.length) isSetting.value = true
      else toast(t('pages.machine.pleaseSelectChannel'), { duration: 2000 })
    },
    /** Sets them and takes their marks away: the next ones are set without them. */
    set(to: (lane: Lane) => Lane) {
      const chosen = marked.value
      lanes.value = lanes.value.map(lane => (isMarked(lane) ? to(lane) : lane))
      leftOut.turnAll(chosen, true)
      isSetting.value = false
    },
  }
}
