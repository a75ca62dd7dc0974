import type { ListedTemplate } from '@/api/lanes'
import { machineFamilies } from '@/domain/machineFamilies'
import { sameId } from '@/domain/records'
import type { TextKey } from '@/language'
import { trayCount, withEveryCount } from './weighingTemplate'

const { saleType, weightType, freshType, pizzaType, frenchFriesType, hamburgerType } = machineFamilies

/** The families that have templates, in menu order. */
export const templateKinds = [
  { family: saleType, name: 'pages.machine.springGridTemplate' },
  { family: weightType, name: 'pages.machine.weightTemplate' },
  { family: freshType, name: 'pages.machine.generalFreshTemplate' },
  { family: pizzaType, name: 'pages.machine.pizzaTemplate' },
  { family: frenchFriesType, name: 'pages.machine.frenchFriesTemplate' },
  { family: hamburgerType, name: 'pages.machine.hamburgerTemplate' },
] as const satisfies { family: number; name: TextKey }[]

export const kindOf = ({ temp_type_id }: ListedTemplate): TextKey | undefined =>
  templateKinds.find(({ family }) => sameId(family, temp_type_id))?.name

export const isInEffect = ({ temp_status }: ListedTemplate): boolean => Number(temp_status) === 2
/** Whether the template is stopped. The list calls all others "In effect", even with an unknown status. */
export const isStopped = ({ temp_status }: ListedTemplate): boolean => [1, 3].includes(Number(temp_status))

/** Whether the lanes form a grid. Otherwise they are the trays of a weighing cabinet. */
export const hasGrid = ({ temp_type }: ListedTemplate): boolean => Number(temp_type) === 1

export const laneCount = (template: ListedTemplate): number =>
  hasGrid(template) ? template.temp_channel_new.length : trayCount(withEveryCount(template))
