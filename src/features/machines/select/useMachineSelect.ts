import { watch } from 'vue'
import { updateMachineGoods } from '@/api/goods'
import { getGoodsMachine, getLatticeMachine, type MachineRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useMachinePick } from '@/shared/machines/pickMachines'
import { machineSource } from '@/shared/machines/machineSource'
import { useMachineFilter } from '@/shared/machines/useMachineFilter'
import { useSave } from '@/shared/page/useSave'
import { toast, useLoading } from '@/ui/notice'
import { assignments } from './assignments'

/**
 * Marks machines: to hand them back to the page that asked, to give them to a group, contact, place, clerk or community, or
 * to bring a goods record up to date on them. The address says which.
 */
export function useMachineSelect() {
  const query = usePageQuery()
  const { given, choose } = useMachinePick()
  const goods_id = query.number('update_goods') ? query.number('goods_id') : undefined
  const clerksMachines = new Set((query.text('staff_machine_ids') ?? '').split(','))
  const assignment = assignments(clerksMachines).find(({ field }) => query.number(field))
  const target = assignment ? query.number(assignment.field)! : 0
  const { save, maySave } = useSave({ may: goods_id !== undefined ? 'updateToDeviceEnd' : (assignment?.right ?? []) })
  const inCommunity = assignment?.field === 'community_id'
  const ofGoods = goods_id !== undefined && !inCommunity
  const families = given?.families ?? query.list<Id>('fieldType') ?? []

  const load: (() => Promise<Answer<MachineRecord[]>>) | undefined = inCommunity
    ? () => getLatticeMachine({ nid: target })
    : ofGoods
      ? () => getGoodsMachine({ goods_id })
      : undefined
  const filter = useMachineFilter({
    rows: ['state', 'machine', 'group', 'family'],
    ...(load && { source: machineSource(load) }),
    belongs: machine => !families.length || families.some(family => sameId(family, machine.machine_has_type)),
    limit: given?.limit ?? query.number('limit') ?? 0,
    codesOnly: inCommunity || ofGoods,
  })
  // Who belongs to the target is marked anew with each reading; what the user has touched stays as he left it.
  watch(
    filter.machines,
    machines =>
      filter.marks.start(
        assignment
          ? machines.filter(machine => assignment.holds(machine, target)).map(machine => machine.machine_id)
          : ofGoods
            ? []
            : (given?.chosen ?? query.list<Id>('machine_ids') ?? []),
      ),
    { immediate: true },
  )

  const loading = useLoading()
  /** Waits until this visit has read who belongs to the target, and tells whether that came. */
  async function waitForReading(): Promise<boolean> {
    const endLoading = loading()
    const outcome = await filter.visit()
    endLoading()
    // "No machines" may be how the server refuses: nobody is put out of his group for that.
    if (outcome === 'read') return true
    toast(t(outcome === 'none' ? 'pages.machine.selectMachineTip' : 'tips.loadFail'), { duration: 2000 })
    if (outcome === 'failed') void filter.read()
    return false
  }

  async function confirm() {
    if (assignment && goods_id === undefined) {
      if (!(await waitForReading())) return
      const machines = filter.marked.value
      const machine_id = machines.map(machine => machine.machine_id).join(',')
      await save({
        send: () => assignment.assign(target, machine_id || '-1', machines),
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
    /** What the rows name beside the machine. */
    names: assignment?.field,
    updates: goods_id !== undefined,
  }
}
