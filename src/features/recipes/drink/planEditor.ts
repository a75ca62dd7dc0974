import { drinksModel, familyOf } from '@/deployment/devices'
import { machineFamilies } from '@/domain/machineFamilies'
import type { QueryReader } from '@/navigation/query'
import { editorOf, type Context, type Editor } from '@/shared/drinks/editors'

/** The drink editor for the plan in the page's address. */
export function planEditor(context: Context, query: QueryReader): Editor {
  const model = query.number('col_dev') ?? 0
  const known = drinksModel(model)
  const family = query.number('col_type') ?? (known ? familyOf(known) : machineFamilies.coffeeType)
  return editorOf(context, family, model)
}
