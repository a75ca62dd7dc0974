import { allMachineDev } from '@/deployment/devices'
import type { Context } from './editors'

const { coffeeMachine, coffeeI, coffeeII, coffeeIII, coffeeIV } = allMachineDev

/** The last lane that stands in a coffee machine; those above it are virtual. */
const lastReal = new Map([
  [coffeeI, 17],
  [coffeeII, 19],
  [coffeeIII, 16],
  [coffeeIV, 14],
])
/** The platform's plans are all split at one place. */
const lastOfCloud = 17
/** Lanes of the second coffee machine that nothing can be put into. */
const unused = [9, 10, 11, 45, 46, 47]

const showVirtual: Record<Context, readonly number[]> = {
  plan: [coffeeI, coffeeII],
  cloud: [coffeeI],
  machine: [coffeeI, coffeeII, coffeeIII, coffeeIV],
}

/** Where a lane of a drinks machine or of its plan is listed: among the real ones, among the virtual ones, or nowhere. */
export function laneSection(context: Context, model: number, lane: string | number): 'real' | 'virtual' | undefined {
  const number = Number(lane)
  if (!coffeeMachine.includes(model)) return 'real'
  if (context !== 'cloud' && model === coffeeII && unused.includes(number)) return undefined
  const last = context === 'cloud' ? lastOfCloud : (lastReal.get(model) ?? Infinity)
  if (!(number > last)) return 'real'
  return showVirtual[context].includes(model) ? 'virtual' : undefined
}

/** The lanes that are listed, the virtual ones apart from the others. */
export function laneSections<Lane>(
  context: Context,
  model: number,
  lanes: readonly Lane[],
  nameOf: (lane: Lane) => string | number,
): Record<'real' | 'virtual', Lane[]> {
  const listed = (section: string) => lanes.filter(lane => laneSection(context, model, nameOf(lane)) === section)
  return { real: listed('real'), virtual: listed('virtual') }
}
