import { watch } from 'vue'
import { updateMachineGoods } from '@/api/goods'
import { getGoodsMachine, getLatticeMachine, type MachineRecord } from '@/api/machines'
import { orElse, type Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { useMachinePick } from '@/shared/machines/pickMachines'
import { machinesInWords } from '@/shared/machines/machinesInWords'
import { getFleet, hasOwnMachines, machineSource } from '@/shared/machines/machineSource'
import { useMachineFilter } from '@/shared/machines/useMachineFilter'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import { assignments } from './assignments'

const nothing = { ok: true, value: undefined, msg: '', body: undefined } as const

/**
 * Selects machines for one of three tasks: to return them to another page, to assign them to a target such as a group, or to update
 * goods on them.
 */
export function useMachineSelect() {
  const query = usePageQuery()
  const { given, choose } = useMachinePick()
  const goods_id = query.number('update_goods') ? query.number('goods_id') : undefined
  const clerksMachines = (query.text('staff_machine_ids') ?? '').split(',').filter(Boolean)
  const assignment = assignments.find(({ field }) => query.number(field))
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
  /** The operator's machines, if the page lists only the user's own: a save replaces even those that he can't see. */
  let fleet: readonly MachineRecord[] = []
  function readFleet() {
    if (!hasOwnMachines() || source || !assignment?.held) return nothing
    // If the server refuses, the number of machines is enough to ask the user.
    return assignment.count ? orElse(getFleet(), []) : getFleet()
  }
  const held = () =>
    new Set((assignment?.held?.([...filter.machines.value, ...fleet], target) ?? clerksMachines).map(String))
  /** How many machines the target has that the app can't load. A save removes them. */
  let unseen = 0
  /** Selects the target's machines, or those that the other page has passed. What the user has toggled stays. */
  const startMarks = () =>
    filter.marks.start(assignment ? held() : (given?.chosen ?? query.list<Id>('machine_ids') ?? []))
  watch(filter.machines, startMarks, { immediate: true })

  /** A save removes unselected machines from the target. Reloading keeps those that a colleague has just assigned. */
  async function reload(): Promise<Answer<unknown>> {
    const loadCount = isOwner() ? undefined : assignment?.count
    const [outcome, all, count] = await Promise.all([filter.read(), readFleet(), loadCount?.(target) ?? nothing])
    // "No machines" may be a refusal, which must not empty the target.
    if (outcome !== 'read')
      return { ...nothing, ok: false, msg: outcome === 'none' ? t('pages.machine.selectMachineTip') : '' }
    if (!all.ok || !count.ok) return all.ok ? count : all
    fleet = all.value ?? []
    startMarks() // the watcher stops when the page closes
    const seen = held().size
    // The server may omit a 0. If it omits another number, only the fleet shows whether there are more machines.
    if (loadCount) unseen = Number(count.value ?? (seen && !fleet.length ? NaN : seen)) - seen
    return isNaN(unseen) ? { ...nothing, ok: false } : count
  }

  async function confirm() {
    if (assignment && goods_id === undefined) {
      await save({
        called: machinesInWords(filter.marked.value),
        reload,
        question: () =>
          unseen > 0 ? { title: t('common.tip'), content: t('own.ask.removeUnseenMachines', [unseen]) } : undefined,
        danger: true,
        send() {
          const machines = filter.marked.value
          // The owner sees all machines. Any others have been deleted.
          const ids = isOwner() ? machines.map(machine => machine.machine_id) : filter.marks.ids.value
          return assignment.assign(target, ids.join(',') || '-1', machines)
        },
        done: t('pages.system.assignSuccess'),
        refused: t('pages.system.assignFail'),
        backAfter: 700,
      })
      return
    }
    const machines = filter.marked.value
    if (!machines.length && !given?.mayBeNone?.()) return toast(t('pages.machine.selectMachineTip'), { duration: 2000 })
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
