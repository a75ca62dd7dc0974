/*
 * Loads the member cards page by page, and builds the actions that a tap on a card offers. The
 * state of a card selects the actions, and each of them goes through one shared save, which asks
 * for confirmation, sends the request and then has the list reloaded. The list is also read
 * whenever the page is shown, so a card created in the editor appears on return.
 */
import { delVipCardNew, getVipCardListNew, startVipCard, stopVipCard, type MemberCardRecord } from '@/api/members'
import { question, t } from '@/language'
import { onPageShow } from '@/navigation/pageStack'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave, type Saving } from '@/shared/page/useSave'

/**
 * Cards in a state other than these can still be deleted, but neither stopped nor put on sale.
 */
export const cardStates = { onSale: 1, stopped: 2, deleted: -1 }

/** Packages of vouchers that members can buy. */
export function useMemberCards() {
  const list = usePagedList({
    load: (page, keyword) => getVipCardListNew({ page, keyword }),
    endsOn: 'empty',
    idOf: card => card.recharge_id,
  })
  onPageShow(() => void list.reload())

  const { save } = useSave({ may: ['cardEdit', 'cardDelete'], changed: () => list.reload({ changed: true }) })
  const { sheet, openerOf } = useRowActions<MemberCardRecord>(
    card => card.recharge_title,
    ({ recharge_id: id, recharge_title: called, recharge_state }) => {
      // Converted first, because the comparisons below are strict and a state such as '1' would
      // match none of them.
      const state = Number(recharge_state)
      if (state === cardStates.deleted) return []
      // Adds what the three actions share: the card's title, its id and the message of success.
      // The arguments are spread last.
      const change = (saving: Pick<Saving<void>, 'question' | 'danger' | 'send' | 'refused'>) =>
        save({ called, rows: [id], indicator: true, done: t('tips.operateSuccess'), ...saving })
      return [
        state === cardStates.onSale && {
          title: t('own.vipCard.stopSale'),
          right: 'cardEdit',
          run: () =>
            change({ question: question('own.vipCard.stopSale'), danger: true, send: () => stopVipCard({ id }) }),
        },
        state === cardStates.stopped && {
          title: t('own.vipCard.startSale'),
          right: 'cardEdit',
          run: () => change({ question: question('own.vipCard.startSale'), send: () => startVipCard({ id }) }),
        },
        {
          title: t('common.delete'),
          right: 'cardDelete',
          danger: true,
          run: () =>
            change({
              question: question('common.delete'),
              danger: true,
              send: () => delVipCardNew({ id }),
              refused: t('tips.deleteError'),
            }),
        },
      ]
    },
    row => row.recharge_id,
  )
  return { ...list, sheet, openerOf }
}
