import { expect, it } from 'vitest'
import { allMachineDev } from '@/deployment/devices'
import { editorOf, type Context } from './editors'
import { laneSections } from './laneSections'

const { milkTeaI, coffeeI, coffeeII, coffeeIII, coffeeIV, coffeeVIII } = allMachineDev

/** Formats the listed lanes as "01-17, virtual 18-20". */
function sections(context: Context, model: number, count: number): string {
  const lanes = Array.from({ length: count }, (_, n) => String(n + 1).padStart(2, '0'))
  const listed = laneSections(editorOf(context, 0, model), lanes, lane => lane)
  const ranges = (section: 'real' | 'virtual') =>
    listed[section]
      .map((lane, n, all) => (Number(all[n - 1]) === Number(lane) - 1 ? `-${lane}` : ` ${lane}`))
      .join('')
      .replace(/(-\d\d)+(?=-)/g, '')
      .trim()
  return [ranges('real'), ranges('virtual')].filter(Boolean).join(', virtual ')
}

it.each<[Context, number, number, string]>([
  ['plan', milkTeaI, 25, '01-25'],
  ['plan', coffeeI, 20, '01-17, virtual 18-20'],
  ['plan', coffeeII, 47, '01-08 12-19, virtual 20-44'],
  ['plan', coffeeIII, 20, '01-16'],
  ['plan', coffeeVIII, 18, '01-18'],
  ['cloud', coffeeI, 20, '01-17, virtual 18-20'],
  ['cloud', coffeeII, 47, '01-17'],
  ['machine', coffeeII, 47, '01-08 12-19, virtual 20-44'],
  ['machine', coffeeIII, 20, '01-16, virtual 17-20'],
  ['machine', coffeeIV, 20, '01-14, virtual 15-20'],
  ['machine', coffeeVIII, 18, '01-18'],
])('lists the lanes in a "%s" editor for model %i with %i lanes: %s', (context, model, count, shown) =>
  expect(sections(context, model, count)).toBe(shown),
)
