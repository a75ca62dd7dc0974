import { watch } from 'vue'
import { updateMachineGoods } from '@/api/goods'
import { getGoodsMachine, getLatticeMachine } from '@/api/machines'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useMachinePick } from '@/shared/machines/pickMachines'
import { machinesInWords } from '@/shared/machines/machinesInWords'
import { machineSource } from '@/shared/machines/machineSource'
import { useMachineFilter } from '@/shared/machines/useMachineFilter'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import { assignments } from './assignments'

/**
 * Selects machines for one of three tasks: to return them to another page, to assign them to a target such as a group, or to update
 * goods on them.
 */
export function useMachineSelect() {
  const query = usePageQuery()
  const { given, choose } = useMachinePick()
  const goods_id = query.number('update_goods') ? query.number('goods_id') : undefined
  const clerksMachines = new Set((query.text('staff_machine_ids') ?? '').split(','))
  const assignment = assignments(clerksMachines).find(({ field }) => query.number(field))
  const target = assignment ? query.number(assignment.field)! : 0
  const { save, maySave } = useSave({ may: goods_id !== undefined ? 'updateToDeviceEnd' : (assignment?.right ?? []) })
  const families = given?.families ?? query.list<Id>('fieldType') ?? []

  /** Communities and goods have their own lists of machines. */
  const source =
    assignment?.field === 'community_id'
      ? machineSource(() => getLatticeMachine({ nid: target }))
      : goods_id !== undefined
        ? machineSource(() => getGoodsMachine({ goods_id }))
        : undefined
  const filter = useMachineFilter({
    rows: ['state', 'machine', 'group', 'family'],
    ...(source && { source, codesOnly: true }),
    belongs: machine => !families.length || families.some(family => sameId(family, machine.machine_has_type)),
    limit: given?.limit ?? query.number('limit') ?? 0,
  })
  /** Selects the target's machines, or those that the other page has passed. What the user has toggled stays. */
  const startMarks = () =>
    filter.marks.start(
      assignment
        ? filter.machines.value.filter(machine => assignment.holds(machine, target)).map(machine => machine.machine_id)
        : (given?.chosen ?? query.list<Id>('machine_ids') ?? []),
    )
  watch(filter.machines, startMarks, { immediate: true })

  /** A save removes unselected machines from the target. Reloading keeps those that a colleague has just assigned. */
  async function reload(): Promise<Answer<unknown>> {
    const outcome = await filter.read()
    startMarks() // the watcher stops when the page closes
    if (outcome === 'read') return { ok: true, value: undefined, msg: '', body: undefined }
    // "No machines" may be a refusal, which must not empty the target.
    return { ok: false, msg: outcome === 'none' ? t('pages.machine.selectMachineTip') : '', body: undefined }
  }

  async function confirm() {
    if (assignment && goods_id === undefined) {
      await save({
        called: machinesInWords(filter.marked.value),
        reload,
        send() {
          const machines = filter.marked.value
          return assignment.assign(target, machines.map(machine => machine.machine_id).join(',') || '-1', machines)
        },
        done: t('pages.system.assignSuccess'),
        refused: t('pages.system.assignFail'),
        backAfter: 700,
      })
      return
    }
    const machines = filter.marked.value
    if (!machines.length) return toast(t('pages.machine.selectMachineTip'), { duration: 2000 })
    if (goods_id === undefined) return choose(machines)
    await save({
      called: machinesInWords(machines),
      question: t('own.several.updateGoods', [machines.length]),
      send: () =>
        updateMachineGoods({
          goods_id,
          machine_id: machines.map(machine => machine.machine_id).join(','),
          machine_type: machines.map(machine => machine.machine_has_type).join(','),
        }),
      done: t('tips.updateSuccess'),
      refused: { text: t('tips.updateError'), icon: 'error', duration: 1500 },
      unknown: t('own.request.unknownIn', [t('menu.equipmentList')]),
      backAfter: 700,
    })
  }

  return {
    filter,
    confirm,
    maySave,
    /** The target's kind. If it is a place, a group or a contact, each row shows the machine's current one. */
    names: assignment?.field,
    updates: goods_id !== undefined,
  }
}
