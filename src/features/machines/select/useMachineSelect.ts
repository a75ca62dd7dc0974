import { watch } from 'vue'
import { updateMachineGoods } from '@/api/goods'
import { getGoodsMachine, getLatticeMachine, type MachineRecord } from '@/api/machines'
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
  /** Marks who belongs to the target by what was read last; what the user has touched stays as he left it. */
  const startMarks = () =>
    filter.marks.start(
      assignment
        ? filter.machines.value.filter(machine => assignment.holds(machine, target)).map(machine => machine.machine_id)
        : ofGoods
          ? []
          : (given?.chosen ?? query.list<Id>('machine_ids') ?? []),
    )
  watch(filter.machines, startMarks, { immediate: true })

  /** A machine that isn't sent leaves the target, so those that somebody else has given to it meanwhile have to be known. */
  async function renew(): Promise<Answer<unknown>> {
    const outcome = await filter.read()
    startMarks() // nobody else does once the page was left
    if (outcome === 'read') return { ok: true, value: undefined, msg: '', body: undefined }
    // "No machines" may be how the server refuses: nobody is put out of his group for that.
    return { ok: false, msg: outcome === 'none' ? t('pages.machine.selectMachineTip') : '', body: undefined }
  }

  async function confirm() {
    if (assignment && goods_id === undefined) {
      await save({
        called: machinesInWords(filter.marked.value),
        renew,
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
    /** What the rows name beside the machine. */
    names: assignment?.field,
    updates: goods_id !== undefined,
  }
}
