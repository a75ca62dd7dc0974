import { computed, ref, shallowRef } from 'vue'
import { checkOperatePermission } from '@/session/permission'

export interface RowAction {
  title: string
  /** The operation that the user must be allowed; several: all of them. */
  right?: string | readonly string[]
  run: () => unknown
}

/** What can be done with a row: a tap opens a sheet with the allowed actions, or nothing when there are none. */
export function useRowActions<Row>(actionsOf: (row: Row) => readonly (RowAction | false | undefined)[]) {
  const show = ref(false)
  const actions = shallowRef<RowAction[]>([])

  const allowed = (row: Row): RowAction[] =>
    actionsOf(row).filter(
      (action): action is RowAction =>
        Boolean(action) && [(action as RowAction).right ?? []].flat().every(checkOperatePermission),
    )

  function open(row: Row) {
    actions.value = allowed(row)
    show.value = actions.value.length > 0
  }
  /** For `JActionSheet`. */
  const sheet = computed(() => ({
    show: show.value,
    actions: actions.value.map(action => action.title),
    onClose: () => void (show.value = false),
    onConfirm(index: number) {
      show.value = false
      void actions.value[index]?.run()
    },
  }))
  return { sheet, open, allowed }
}
