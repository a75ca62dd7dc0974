import { computed, ref, shallowRef } from 'vue'
import type { Grant } from '@/session/menuTable'
import { checkOperatePermission } from '@/session/permission'
import type { SheetAction } from '@/ui/overlay/ActionSheet.vue'
import { hasId, type IdOf } from './rowIds'

export interface RowAction extends SheetAction {
  /** The right that the action needs, or several that it needs together. */
  right?: Grant | readonly Grant[]
  run: () => unknown
}

/**
 * The permitted actions of a row, in a sheet that opens on tap. Bind `sheet` to `ActionSheet`, and the tap to `openerOf(row)`,
 * which is undefined if there are none.
 */
export function useRowActions<Row>(
  nameOf: (row: Row) => string,
  actionsOf: (row: Row) => readonly (RowAction | false | undefined)[],
  /** The server's id of a row, if the actions need one. A row without an id then offers no actions. */
  idOf?: IdOf<Row>,
) {
  const show = ref(false)
  const title = ref('')
  const actions = shallowRef<RowAction[]>([])

  function allowed(row: Row): RowAction[] {
    if (idOf && !hasId(row, idOf)) return []
    return actionsOf(row).filter(
      (action): action is RowAction =>
        Boolean(action) && [(action as RowAction).right ?? []].flat().every(checkOperatePermission),
    )
  }

  function open(row: Row) {
    title.value = nameOf(row)
    actions.value = allowed(row)
    show.value = actions.value.length > 0
  }
  const sheet = computed(() => ({
    show: show.value,
    title: title.value,
    actions: actions.value,
    onClose: () => void (show.value = false),
    onChoose(index: number) {
      show.value = false
      void actions.value[index]?.run()
    },
  }))
  const openerOf = (row: Row) => (allowed(row).length ? () => open(row) : undefined)
  return { sheet, open, openerOf }
}
