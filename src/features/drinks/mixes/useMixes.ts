import { delCollocate, getCandyCollocation, getCollocation } from '@/api/drinks'
import { mapped } from '@/api/operation'
import { allMachineDev } from '@/deployment/devices'
import { question, t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { laneRights } from '@/shared/lanes/laneRights'
import { machineName, useMachineQuery } from '@/shared/machines/machineQuery'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'
import { useWholeList } from '@/shared/page/useWholeList'
import { tell } from '@/ui/overlay/dialog'
import { candyMix, iceCreamMix, isOwn, type Mix } from './mixes'
import { mixTasks, type CollocationEditRequest } from './mixRequest'

/** The most ice creams that an operator can add to a machine. */
const most = 9

export function useMixes() {
  const queried = useMachineQuery()
  const { machine_code: code, machine_id: machineId, machine_type: machineType, machine_dev: machineDev } = queried
  const isCandy = machineType === allMachineDev.cottonCandyType

  const editor = isCandy
    ? 'managementItem_5/channelDetail/cottonCandyCol'
    : 'managementItem_5/channelDetail/iceCreamCol'

  const { rows, scroll, reload } = useWholeList<Mix>({
    load: async () =>
      isCandy
        ? mapped(await getCandyCollocation({ machine_id: machineId, coll_cate_id: '' }), all => all.map(candyMix))
        : mapped(await getCollocation({ code }), all => all.map(iceCreamMix)),
  })

  function edit(
    isChange: CollocationEditRequest['isChange'],
    { id, lanes, cover }: Pick<Mix, 'id' | 'lanes' | 'cover'>,
  ) {
    const machine = { machineId, machineCode: code, machineType, machineDev }
    const msg: CollocationEditRequest = { ...machine, isChange, colId: id, colChannel: lanes, colImg: cover }
    void nav.open(editor, { msg, ...machineName(queried) })
  }
  function add() {
    const own = isCandy ? 0 : rows.value.filter(isOwn).length
    if (own >= most) return void tell(t('pages.machine.maxAddCollocationTip'))
    edit(own ? mixTasks.own : mixTasks.first, { id: 0, lanes: [], cover: '' })
  }

  const { save, maySave } = useSave({ may: laneRights, changed: reload })
  const remove = ({ id, title }: Mix) =>
    save({
      called: title,
      rows: [id],
      question: question('common.delete'),
      danger: true,
      send: () => delCollocate({ collocation_id: id, state: 2 }),
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
    })

  const { sheet, open } = useRowActions<Mix>(
    mix => mix.title ?? '',
    mix =>
      isOwn(mix) && maySave.value
        ? [
            { title: t('common.edit'), run: () => edit(mixTasks.own, mix) },
            { title: t('common.delete'), danger: true, run: () => remove(mix) },
          ]
        : [{ title: t('common.detail'), run: () => edit(mixTasks.view, mix) }],
    mix => mix.id,
  )
  return { rows, scroll, reload, maySave, add, sheet, open }
}
