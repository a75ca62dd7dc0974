/*
 * Builds the actions of a campaign's row: edit, start or pause depending on its state, and delete.
 * Editing is left to the caller, while the other actions go through `send`, which hands the
 * request and its messages to `useSave`.
 */
import { question, t } from '@/language'
import type { Answer } from '@/api/operation'
import type { Grant } from '@/session/menuTable'
import type { IdOf } from '@/shared/page/rowIds'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'
import { deleted, nextState } from './states'

/** The actions of a campaign. Reloads the list after each change, even a failed one, since it may have gone through. */
export function useCampaignActions<Row>({
  idOf,
  nameOf,
  stateOf,
  edit,
  change,
  rights,
  reload,
}: {
  idOf: IdOf<Row>
  nameOf: (row: Row) => string
  stateOf: (row: Row) => unknown
  edit: (row: Row) => unknown
  change: (row: Row, status: number) => Promise<Answer<void>>
  rights: { edit: Grant; /** To start and to pause. */ change: Grant; remove: Grant }
  reload: () => unknown
}) {
  const { save } = useSave()
  async function send(row: Row, status: number) {
    // Stays false if `save` ends without sending, as when the user declines to delete. The list is
    // then still current.
    let isSent = false
    // Only a deletion asks first. For other changes `false` is spread, which adds nothing.
    await save({
      called: nameOf(row),
      rows: [idOf(row)!],
      ...(status === deleted && { question: question('common.delete'), danger: true }),
      indicator: true,
      send() {
        // Set before the request starts, so that a failing one counts as well.
        isSent = true
        return change(row, status)
      },
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
    })
    if (isSent) void reload()
  }
  return useRowActions<Row>(
    nameOf,
    row => {
      // Undefined for an expired campaign, which can be neither started nor paused.
      const next = nextState(stateOf(row))
      return [
        { title: t('common.edit'), right: rights.edit, run: () => edit(row) },
        next && {
          title: t(next.name),
          right: rights.change,
          run: () => send(row, next.status),
        },
        { title: t('common.delete'), right: rights.remove, danger: true, run: () => send(row, deleted) },
      ]
    },
    idOf,
  )
}
