import { allMachineDev } from '@/deployment/devices'
import type { QueryReader } from '@/navigation/query'
import { editorOf, type Context, type Editor } from '@/shared/drinks/editors'

/** What the editor of a plan's drink offers, by the plan's model and family in the page's address. */
export function planEditor(context: Context, query: QueryReader): Editor {
  const model = query.number('col_dev') ?? 0
  const { milkTeaMachine, milkTeaType, coffeeType } = allMachineDev
  return editorOf(
    context,
    query.number('col_type') ?? (milkTeaMachine.includes(model) ? milkTeaType : coffeeType),
    model,
  )
}
