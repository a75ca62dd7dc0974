/*
 * Enables, disables or deletes drinks in a list. The entries of a row's sheet each pass one drink
 * to `change`, which saves through `useSave` and then tells the caller through `changed`. Callers
 * also get `change` itself, for several drinks at once.
 */
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { t } from '@/language'
import { useRowActions } from '../page/useRowActions'
import { useSave, type May } from '../page/useSave'

/** The states of a drink, by the server's numbers. */
export const drinkStates = { disabled: 0, enabled: 1, deleted: 2 } as const
type DrinkState = (typeof drinkStates)[keyof typeof drinkStates]

/** The actions on drinks in a list. Bind `sheet` to `ActionSheet`. `change` takes several drinks. */
export function useDrinkActions<Row>({
  idOf,
  titleOf,
  isEnabled,
  edit,
  deleteQuestion,
  send,
  changed,
  may,
}: {
  idOf: (drink: Row) => Id
  titleOf: (drink: Row) => string
  isEnabled: (drink: Row) => boolean
  edit: (drink: Row) => unknown
  deleteQuestion: () => string
  /** `ids` are separated by commas. */
  send: (ids: string, state: DrinkState) => Promise<Answer<unknown>>
  /** Called after a change; without `state` if the outcome is unknown. */
  changed: (drinks: readonly Row[], state?: DrinkState) => unknown
  may: May
}) {
  const { save, maySave } = useSave({ may })

  async function change(drinks: readonly Row[], state: DrinkState, question?: string) {
    // One drink is called by its title; for none or several there is no single title to give.
    const { done, unknown } = await save({
      called: drinks.length === 1 ? titleOf(drinks[0]!) : undefined,
      rows: drinks.map(idOf),
      // An empty selection yields the tip here; otherwise the entry is false.
      checks: () => [!drinks.length && t('pages.recipe.recipeTip')],
      ...(question && { question, danger: true }),
      // `join()` separates with commas, so the ids 3 and 7 go out as "3,7".
      send: () => send(drinks.map(idOf).join(), state),
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
    })
    // With an unknown outcome the server may have made the change, so the caller hears of it too,
    // but without a state to rely on. After a known failure nothing is reported.
    if (done || unknown) changed(drinks, done ? state : undefined)
  }

  // Editing is offered to everyone; without `maySave` the other two entries become false.
  const { sheet, open } = useRowActions(
    titleOf,
    drink => [
      { title: t('pages.machine.editCollocation'), run: () => edit(drink) },
      maySave.value &&
        (isEnabled(drink)
          ? { title: t('own.disable'), run: () => change([drink], drinkStates.disabled) }
          : { title: t('pages.machine.enable'), run: () => change([drink], drinkStates.enabled) }),
      maySave.value && {
        title: t('common.delete'),
        danger: true,
        // Deletion alone passes a question, which also marks the save as dangerous.
        run: () => change([drink], drinkStates.deleted, deleteQuestion()),
      },
    ],
    idOf,
  )
  return { sheet, open, change, maySave }
}
