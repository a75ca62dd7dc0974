/*
 * Converts a promotion between the server's record and the values of the form, and checks those
 * values before a save. `readPromotion` and `storedPromotion` are the two directions, and both
 * leave offer, schedule and number of times to helpers of their own. `promotionMerges` tells a
 * form which differences count when a newer record arrives during editing. `promotionFaults` lists
 * what prevents a save.
 */
import type { ActivityDetail } from '@/api/marketing'
import type { Id } from '@/api/records'
import {
  campaignMerges,
  freeSchedule,
  readPriority,
  readSchedule,
  scheduleFault,
  storedSchedule,
  type Schedule,
} from '@/shared/campaign/schedule'
import type { FormFaults } from '@/shared/page/formFault'
import { amountIn, byKind, byMeaning, byIds, inParts, type Merges } from '@/shared/page/merges'
import { assertKind } from '../assertKind'
import { ranges, type Targets } from '../ranges'
import { areTimesMissing, effectiveLimit, readTimes, storedTimes, type Times } from '../times'
import { blankOffer, discounts, hasLeast, readOffer, spokenRate, storedOffer, thresholds, type Offer } from './offer'

interface Joining {
  /**
   * Stored as `active_style`, 2 for on and 1 for off. Any other stored number is read as off.
   */
  isLimited: boolean
  /**
   * May still hold a count while `isLimited` is off. `storedPromotion` then switches `isCounted`
   * off, so the count isn't sent as a limit.
   */
  times: Times
}
/** Values that depend on each other share a field, to be merged together. */
export interface PromotionForm {
  name: string
  secondName: string
  /**
   * A rate in it stays in tenths left to pay, whatever the language. It is converted only to be
   * shown or checked.
   */
  offer: Offer
  joining: Joining
  schedule: Schedule
  /**
   * Must differ from the priorities of the other promotions, which `promotionFaults` gets as
   * `taken`.
   */
  priority: number
  /**
   * `range` decides whether `ids` are machines or communities, and the goods depend on both.
   * Merged separately, they could combine one person's machines with another's goods.
   */
  targets: Targets & { /** The ids of the goods on offer. */ goods: readonly Id[] }
}
/**
 * A function, so that each form gets its own `joining` and `targets`. `offer` is the shared
 * `blankOffer`, so replace it, as `withThreshold` and `withDiscount` do, rather than change it in
 * place. A blank form can't be saved: it lacks a name, a discount, machines and goods.
 */
export const blankPromotion = (): PromotionForm => ({
  name: '',
  secondName: '',
  offer: blankOffer,
  joining: { isLimited: false, times: { isCounted: false, count: '', isDaily: false } },
  schedule: freeSchedule(),
  priority: 1,
  targets: { range: ranges.machines, ids: [], goods: [] },
})
/**
 * Distinguishes an empty amount from 0, since the page shows them differently. The same goes for the two ways to set no limit:
 * `isLimited` is off, or it is on and `isCounted` is off.
 */
export const promotionMerges: Merges<PromotionForm> = {
  offer: byMeaning(offer => ({ ...offer, least: amountIn(offer.least), value: amountIn(offer.value) })),
  joining: byMeaning(({ isLimited, times }) => isLimited && [effectiveLimit(times)]),
  schedule: campaignMerges.schedule,
  targets: byKind(({ range }) => range, inParts({ ids: byIds, goods: byIds })),
}

/**
 * Numbers may arrive as texts, so they pass through `Number` before they are compared. A range
 * that is missing, 0 or unreadable is read as machines.
 */
export function readPromotion(stored: ActivityDetail): PromotionForm {
  assertKind('promotion', stored)
  const { detail, goods } = stored
  return {
    name: stored.active_title,
    secondName: stored.active_alias_title,
    offer: readOffer(stored),
    joining: { isLimited: Number(stored.active_style) === 2, times: readTimes(stored) },
    schedule: readSchedule({
      firstDay: stored.active_time_start,
      lastDay: stored.active_time_end,
      start: stored.active_spot_start,
      end: stored.active_spot_end,
      cycle: stored.active_cycle,
    }),
    priority: readPriority(stored.active_first),
    targets: { range: Number(stored.active_range) || ranges.machines, ids: detail, goods },
  }
}

/** The server's fields, without id and owner. */
export function storedPromotion({ name, secondName, offer, joining, schedule, ...form }: PromotionForm) {
  const { firstDay, lastDay, start, end, cycle } = storedSchedule(schedule)
  // Lists are sent as texts, so the ids 43 and 44 become `43,44`. A count of 3 with `isLimited`
  // off is sent as 0, because `isCounted` is overridden before `storedTimes` sees it.
  return {
    active_title: name,
    ...storedOffer(offer),
    active_time_start: firstDay,
    active_time_end: lastDay,
    active_spot_start: start,
    active_spot_end: end,
    active_cycle: cycle,
    active_first: form.priority,
    active_machine_id: form.targets.ids.join(),
    active_style: joining.isLimited ? 2 : 1,
    ...storedTimes({ ...joining.times, isCounted: joining.isLimited && joining.times.isCounted }),
    active_goods_id: form.targets.goods.join(),
    active_range: form.targets.range,
    active_alias_title: secondName,
  }
}

/** The errors, in the order of the page. `taken`: the priorities of other promotions; `inTenths`: see `spokenRate`. */
export function promotionFaults(
  { name, offer, joining, schedule, priority, targets }: PromotionForm,
  { taken, inTenths }: { taken: readonly unknown[]; inTenths: boolean },
): FormFaults<keyof PromotionForm | 'goods' | 'discount' | 'days' | 'times' | 'weekdays'> {
  const { threshold, least, discount, value } = offer
  const isRate = discount === discounts.rate
  // The bounds apply to the number that the user sees. An empty value counts as 0 here, so it is
  // reported once, as missing, and not also as out of range.
  const spoken = Number(isRate ? spokenRate(value, inTenths) : value)
  // Several entries can apply at once; those that don't are falsy. Money off is compared with the
  // minimum only if that is money too: 5 off from 2 pieces on is fine, and so is 10 off orders
  // from 10 on. A discount that `readOffer` rejected has an empty value, so it is reported as
  // missing.
  return [
    !name && { at: 'name', text: 'pages.market.activityNameTip' },
    !threshold && { at: 'offer', text: 'pages.market.activityThresholdTip' },
    hasLeast(threshold) && !least && { at: 'offer', text: 'pages.market.activityThresholdTip' },
    hasLeast(threshold) && Number(least) < 0 && { at: 'offer', text: 'pages.market.activityThresholdTip1' },
    !value && { at: 'discount', text: 'pages.market.discountTip' },
    threshold === thresholds.money &&
      discount === discounts.moneyOff &&
      Number(value) > Number(least) && { at: 'discount', text: 'pages.market.discountTip2' },
    spoken < 0 && { at: 'discount', text: 'pages.market.discountTip1' },
    isRate && spoken > (inTenths ? 10 : 100) && { at: 'discount', text: 'pages.market.discountTip3' },
    joining.isLimited && areTimesMissing(joining.times) && { at: 'joining', text: 'pages.market.joinCountTip' },
    scheduleFault(schedule),
    taken.map(Number).includes(priority) && { at: 'priority', text: 'pages.market.sequenceTip' },
    !targets.ids.length && { at: 'targets', text: 'pages.machine.selectMachineTip' },
    !targets.goods.length && { at: 'goods', text: 'pages.goods.goodsTip' },
  ]
}
