import type { Amount } from '@/api/records'
import { t } from '@/language'
import { salePrices, type TileFace } from '../lanes/laneFace'

/** A drink of a list, whoever has it. */
export interface ListedDrink {
  title: string | undefined
  /** Address of its picture; empty while there is none. */
  picture: string
  retail: Amount
  discount: Amount
  member: Amount
  /** What is said of whether it is sold; missing where nothing is. */
  state?: { good: boolean; text: string }
}

/** A drink as its tile shows it. */
export const drinkFace = ({ title, picture, retail, discount, member, state }: ListedDrink): TileFace => ({
  title: title || t('own.drink.choose'),
  picture,
  figures: salePrices(retail, discount, member),
  ...(state && { name: t('common.status'), state: { text: state.text, tone: state.good ? 'good' : 'bad' } }),
})
