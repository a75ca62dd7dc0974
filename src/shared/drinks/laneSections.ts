import { drinksModel } from '@/deployment/devices'
import { isCoffee } from '@/deployment/models'
import { layoutOf } from '@/shared/lanes/laneLayouts'
import { unusedChannel } from '@/shared/lanes/laneRules'
import type { Editor } from './editors'

/** The first virtual lane in all coffee plans of the platform. */
const virtualInCloud = 18

/** Separates the virtual lanes of a machine or plan: drinks refer to them, but the machine lacks them. */
export function laneSections<Lane>(
  { context, model, virtualLanes }: Editor,
  lanes: readonly Lane[],
  nameOf: (lane: Lane) => string | number,
): Record<'real' | 'virtual', Lane[]> {
  const known = drinksModel(model)
  const isCloud = context === 'cloud'
  const from = isCloud ? known && isCoffee(known) && virtualInCloud : layoutOf(model).virtual?.from
  const unused = isCloud ? [] : unusedChannel(model).map(Number)
  const used = lanes.filter(lane => !unused.includes(Number(nameOf(lane))))
  const isVirtual = (lane: Lane) => Number(nameOf(lane)) >= (from || Infinity)
  return {
    real: used.filter(lane => !isVirtual(lane)),
    virtual: virtualLanes ? used.filter(isVirtual) : [],
  }
}
