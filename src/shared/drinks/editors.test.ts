import { expect, it } from 'vitest'
import { allMachineDev, familyOf } from '@/deployment/devices'
import { drinksModels, type DrinksModel } from '@/deployment/models'
import { cupsOf, editorOf, tabsOf, type Context, type Editor } from './editors'

const editor = (context: Context, model: DrinksModel): Editor =>
  editorOf(context, familyOf(model), allMachineDev[model])

/** The models of a family that have a feature, such as "I II V". */
const having = (context: Context, family: 'milkTea' | 'coffee', has: (editor: Editor) => unknown) =>
  drinksModels
    .filter(model => model.startsWith(family) && has(editor(context, model)))
    .map(model => model.slice(family.length))
    .join(' ')

const all = 'I II III IV V VI VII VIII IX X'

it.each<[string, (editor: Editor) => unknown, plan: string, cloud: string, machine: string]>([
  ['the creation of plans', one => one.newPlans, 'I II V VI VII VIII IX X', '', ''],
  ['a hot recipe', one => one.hot, 'V VI VII VIII IX X', 'V VI VII VIII', 'V VI VII VIII IX X'],
  ['recipes for small cups', one => one.small, 'V VII VIII IX', 'V VII VIII', 'V VII VIII IX'],
  ['headings with the cup size', one => one.cupNames, 'V VII VIII IX', 'V VII VIII', 'V VII VIII IX'],
  ['a price for small cups', one => one.smallPrice, '', 'V VII VIII', 'V VII VIII IX'],
  ['levels for small cups', one => one.smallLevels, 'V VII VIII IX', 'V VII VIII', 'V VII VIII IX'],
  ['an amount of water', one => one.water, 'III IV VI VII VIII X', 'III IV VI VII VIII', 'III IV VI VII VIII X'],
  ['settings of the foam', one => one.foam, 'V VII VIII IX', 'V VII VIII', 'V VII VIII IX X'],
  ['a choice of foams', one => one.foamChoice, '', '', 'VIII IX X'],
  ['a switch for plain coffee', one => one.coffeeSwitch, '', '', 'II III IV'],
  ['shaking', one => one.shake, 'V VII VIII IX', 'V VII VIII IX', 'I II III V VII VIII IX X'],
  ['a picture on the foam', one => one.latteArt, 'V VII VIII IX', 'V VII VIII IX', 'V VII VIII IX'],
  ['the price of latte art', one => one.latteArtPrice, '', '', 'IV V VII VIII IX X'],
  ['virtual lanes', one => one.virtualLanes, 'I II', 'I', 'I II III IV'],
  ['a type of cup', one => one.cupType, '', 'I', 'I II III IV'],
  ['the percentage of cold drink', one => one.coldPercent, '', '', 'I II III V IX X'],
  ['a check for too small reductions', one => one.mustReduce, 'I II', '', 'I II'],
])('offers %s on some coffee models', (_, has, ...models) =>
  expect((['plan', 'cloud', 'machine'] as const).map(context => having(context, 'coffee', has))).toEqual(models),
)

it.each<[string, (editor: Editor) => unknown, plan: string, machine: string]>([
  ['the creation of plans', one => one.newPlans, 'I III IV', ''],
  ['add-ons', one => one.milkTea, 'I III IV', all],
  ['shaking', one => one.shake, 'I III IV', all],
  ['a weight', one => one.weight, '', 'V'],
  ['reductions', one => one.reduces, 'I III IV', 'I II III IV'],
  ['a check for too small reductions', one => one.mustReduce, 'I III IV', 'I II III IV'],
])('offers %s on some milk-tea models', (_, has, ...models) =>
  expect((['plan', 'machine'] as const).map(context => having(context, 'milkTea', has))).toEqual(models),
)

// Temperatures by their numbers, 0 normal ice to 4 hot: those that can be the default, and those with their own amount.
it.each<[model: DrinksModel, plan: string, machine: string]>([
  ['milkTeaI', 'default 0124, amounts 01234', 'default 0124, amounts 01234'],
  ['milkTeaII', 'default 01234, amounts 012', 'default 01234, amounts 012'],
  ['milkTeaIII', 'default 01234, amounts 01234', 'default 01234, amounts 01234'],
  ['milkTeaVI', 'default 0124, amounts 0124', 'default 0124, amounts 0124'],
  ['milkTeaIV', 'default 01234, amounts 0124', 'default 01234, amounts 0124'],
  ['coffeeI', 'default 01234, amounts 012', 'default 01234, amounts 012'],
  ['coffeeII', 'default 012, amounts 012', 'default 012, amounts 012'],
  ['coffeeIII', 'default 04, amounts 04', 'default 04, amounts 04'],
  ['coffeeIV', 'default 0, amounts 0', 'default 0, amounts 0'],
  ['coffeeV', 'default 04, amounts 4', 'default 04, amounts 0'],
  ['coffeeVI', 'default 04, amounts 0', 'default 04, amounts 0'],
  ['coffeeIX', 'default 01234, amounts 0', 'default 04, amounts 0'],
])('offers the temperatures of %s: in a plan %s, on a machine %s', (model, ...levels) =>
  expect(
    (['plan', 'machine'] as const)
      .map(context => editor(context, model))
      .map(one => `default ${one.choices}, amounts ${one.levels}`),
  ).toEqual(levels),
)

it.each<[Context, DrinksModel, string, string]>([
  ['plan', 'milkTeaI', 'goods cold addOns temperature sweetness making', 'cold_big'],
  ['plan', 'milkTeaVI', 'goods cold temperature sweetness making', 'cold_big'],
  ['machine', 'coffeeIII', 'goods cold temperature sweetness making', 'cold_big'],
  ['machine', 'coffeeX', 'goods brewing cold hot temperature sweetness making', 'cold_big hot_big'],
  ['plan', 'coffeeIX', 'goods brewing cold hot temperature sweetness making', 'cold_big cold_small hot_big hot_small'],
  ['cloud', 'coffeeIX', 'goods cold temperature sweetness making', 'cold_big'],
])('shows the tabs and recipes of a "%s" editor for %s', (context, model, tabs, cups) =>
  expect([tabsOf(editor(context, model)).join(' '), cupsOf(editor(context, model)).join(' ')]).toEqual([tabs, cups]),
)
