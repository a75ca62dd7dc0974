import { allMachineDev } from '@/deployment/devices'
import { t, type TextKey } from '@/language'

const { iceCreamType, juiceType, milkTeaType, coffeeType, yogurtType, iceCreamIII, milkTeaIV } = allMachineDev
const { coffeeI, coffeeII, coffeeIII, coffeeIV, coffeeV, coffeeVI, coffeeVII, coffeeVIII, coffeeIX, coffeeX } =
  allMachineDev

type State = readonly [name: TextKey, value: number]
const normal: State = ['common.normal', 1]

/** The states of a lane by what it holds, in the order of the picker. */
const states = {
  plain: [normal, ['common.disable', 2]],
  material: [normal, ['pages.machine.materialLack', 4], ['pages.machine.materialEmpty', 5]],
  cup: [normal, ['pages.machine.cupLack', 6], ['pages.machine.cupEmpty', 7]],
  lid: [normal, ['pages.machine.coverLack', 8]],
  straw: [normal, ['pages.machine.noStraw', 9]],
  film: [normal, ['pages.machine.noFilm', 10]],
  nothing: [],
} as const satisfies Record<string, readonly State[]>
type Content = keyof typeof states

/** Which lanes hold what; `rest` is what the others hold, material unless it says otherwise. */
interface Layout extends Partial<Record<Exclude<Content, 'plain' | 'nothing'>, readonly number[]>> {
  family: number
  /** Missing: every model that no row above names. */
  models?: readonly number[]
  rest?: Content
}
const layouts: readonly Layout[] = [
  { family: iceCreamType, models: [iceCreamIII], material: [0, 1], rest: 'cup' },
  { family: iceCreamType, cup: [8] },
  { family: juiceType, material: [1], cup: [2], lid: [3], rest: 'nothing' },
  { family: milkTeaType, models: [milkTeaIV], cup: [1], film: [2] },
  { family: milkTeaType, cup: [1, 2], straw: [3], film: [4] },
  { family: coffeeType, models: [coffeeI, coffeeII], cup: [1, 2], film: [3, 4], straw: [5] },
  { family: coffeeType, models: [coffeeIII, coffeeIV], cup: [1, 2], lid: [3, 4] },
  { family: coffeeType, models: [coffeeV, coffeeIX], cup: [1, 2] },
  { family: coffeeType, models: [coffeeVI, coffeeX], cup: [1], lid: [2] },
  { family: coffeeType, models: [coffeeVII, coffeeVIII], cup: [1, 2, 3], lid: [4, 5] },
  { family: coffeeType },
  { family: yogurtType, cup: [5], lid: [6] },
]

function contentOf(family: unknown, model: unknown, lane: number): Content {
  const layout = layouts.find(
    ({ family: of, models }) => of === family && (!models || models.some(one => one === model)),
  )
  if (!layout) return 'plain'
  const holds = (['material', 'cup', 'lid', 'straw', 'film'] as const).find(content => layout[content]?.includes(lane))
  return holds ?? layout.rest ?? 'material'
}

/** The states that a lane can be given. Family and model count as numbers only. */
export const getChannelStateList = (
  family: unknown,
  model: unknown,
  lane: number | string = 0,
): { name: string; value: number }[] =>
  states[contentOf(family, model, Number(lane))].map(([name, value]) => ({ name: t(name), value }))
