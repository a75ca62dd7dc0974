import { allMachineDev } from '@/deployment/devices'
import { t, type TextKey } from '@/language'
import { layoutOf, usualSupplies } from '../lanes/laneLayouts'

const { iceCreamType, juiceType, milkTeaType, coffeeType, yogurtType, iceCreamIII } = allMachineDev

type State = readonly [name: TextKey, value: number]
const normal: State = ['common.normal', 1]

/** The states of a lane by its content, in the order of the picker. `material`: an ingredient of drinks. `plain`: goods. */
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

/** The lanes by content. `rest`: the content of the other lanes, by default `material`. */
interface Contents extends Partial<Record<Exclude<Content, 'plain' | 'nothing'>, readonly number[]>> {
  rest?: Content
}
interface Layout extends Contents {
  family: number
  /** By default all models that no earlier row of `layouts` lists. */
  models?: readonly number[]
}
const layouts: readonly Layout[] = [
  { family: iceCreamType, models: [iceCreamIII], material: [0, 1], rest: 'cup' },
  { family: iceCreamType, cup: [8] },
  { family: juiceType, material: [1], cup: [2], lid: [3], rest: 'nothing' },
  { family: milkTeaType, ...usualSupplies },
  { family: coffeeType },
  { family: yogurtType, cup: [5], lid: [6] },
]

function contentOf(family: unknown, model: unknown, lane: number): Content {
  const layout: Contents | undefined =
    layoutOf(model, family).supplies ??
    layouts.find(({ family: of, models }) => of === family && (!models || models.some(one => one === model)))
  if (!layout) return 'plain'
  const holds = (['material', 'cup', 'lid', 'straw', 'film'] as const).find(content => layout[content]?.includes(lane))
  return holds ?? layout.rest ?? 'material'
}

/** The states that a lane can be given. A family or model that isn't a number counts as unknown. */
export const getChannelStateList = (
  family: unknown,
  model: unknown,
  lane: number | string = 0,
): { name: string; value: number }[] =>
  states[contentOf(family, model, Number(lane))].map(([name, value]) => ({ name: t(name), value }))
