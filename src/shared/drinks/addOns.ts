import { basicChannel } from '@/shared/lanes/laneRules'
import { hasGoods, type Drink } from './drink'

/**
 * Whether a drink can have add-ons: at least one lane must have goods, not counting 01 to 05 and the basic lanes. Plans have the
 * same basic lanes for all models.
 */
export function offersAddOns({ editor, recipe }: Drink): boolean {
  const basic = basicChannel(editor.context === 'machine' ? editor.model : 0)
  return recipe.cold_big.some(row => hasGoods(row) && Number(row.lane.name) > 5 && !basic.includes(row.lane.name))
}

/** The highest `addOns.most` that the user may set. */
export function mostAddOns({ editor, addOns }: Drink): number {
  const amounts = addOns.levels.map(({ amount }) => amount).filter(Boolean)
  const most = editor.addOnsByKind ? amounts.length : amounts.reduce((sum, amount) => sum + amount, 0)
  return Math.max(1, Math.ceil(Number(most.toFixed(1)))) // in binary, 0.1 + 0.2 is more than 0.3
}
