/*
 * Copies a plan, or the goods of one machine's lanes, to several machines in one save. The source
 * arrives as JSON in the page's address and decides both which machines the filter lists and which
 * right is asked for. The machines marked in that filter become the targets, and `copy` passes
 * their ids as one comma-separated list to one of two requests.
 */
import { copyMsgToMachine } from '@/api/lanes'
import { copyToMachineNew } from '@/api/recipes'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { laneRights } from '@/shared/lanes/laneRights'
import { machinesInWords } from '@/shared/machines/machinesInWords'
import { useMachineFilter } from '@/shared/machines/useMachineFilter'
import { useSave } from '@/shared/page/useSave'

/** The source: a plan, or the goods on one machine's lanes. */
interface CopyMessage {
  /** The family and model of the target machines. */
  type: number
  machine_dev: number
  /** The source machine; 0 for a plan. */
  machine_id: number
  /** The plan's id. */
  col_id?: number
  /** The goods, number and state of each lane. */
  goods_ids?: number[]
  /**
   * Entry n here, in `goods_ids` and in `status` describes the same lane. The three are sent as
   * separate comma lists, so their order must stay in step.
   */
  channel_names?: (number | string)[]
  status?: number[]
}

export function useCopyToMachines() {
  const source = usePageQuery().json<CopyMessage>('copy_msg')
  const { save, maySave } = useSave({ may: source?.col_id ? isOwner : laneRights })

  const filter = useMachineFilter({
    rows: ['state', 'machine', 'place', 'group'],
    // Without a source no machine belongs, so none can be marked and the second check of `copy`
    // refuses. That is why `send` may rely on `source!`.
    belongs: machine =>
      source !== undefined &&
      sameId(machine.machine_has_type, source.type) &&
      sameId(machine.machine_has_dev, source.machine_dev) &&
      !sameId(machine.machine_id, source.machine_id),
    codesOnly: true,
  })

  async function copy() {
    const machines = filter.marked.value
    const tar_machine_id = machines.map(machine => machine.machine_id).join(',')
    await save({
      called: machinesInWords(machines),
      rows: machines.map(({ machine_id }) => machine_id),
      // A plan needs no goods of its own. Without a plan id, `goods_ids: []` or a missing list
      // stops the save.
      checks: () => [
        !source?.col_id && !source?.goods_ids?.length && t('pages.machine.channelUnBindGoods'),
        !machines.length && t('pages.machine.selectMachineTip'),
      ],
      question: t('own.several.copy', [machines.length]),
      send() {
        const { col_id, machine_id, type, goods_ids = [], channel_names = [], status = [] } = source!
        // For a plan its id and the targets are enough; the lane lists matter only to the request
        // below, where `[3, 8]` becomes `3,8`.
        if (col_id) return copyToMachineNew({ co_id: col_id, tar_machine_id })
        return copyMsgToMachine({
          machine_id,
          type,
          goods_id: goods_ids.join(','),
          channel_name: channel_names.join(','),
          status: status.join(','),
          tar_machine_id,
          is_copy: 0,
        })
      },
      done: t('tips.operateSuccess'),
      refused: { text: t('tips.operateError'), duration: 1500 },
      unknown: t('own.request.unknownIn', [t('menu.equipmentList')]),
    })
  }
  return { filter, copy, maySave }
}
