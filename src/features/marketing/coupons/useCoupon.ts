import { createCoupon, getCouponInfo, updateCoupon } from '@/api/marketing'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { checksOf } from '@/shared/page/formFault'
import { useEditedRecord } from '@/shared/page/useEditedRecord'
import { useForm } from '@/shared/page/useForm'
import { useSave } from '@/shared/page/useSave'
import { limitOf } from '../times'
import { blankCoupon, couponFaults, limitFault, newCoupon, storedLimit } from './couponForm'

/** A new coupon, or the one that the address names: of that there can be more, and another limit per person. */
export function useCoupon() {
  const id = usePageQuery().number('coupon_id')
  const isNew = !id
  const { values: form, take } = useForm({ ...blankCoupon(), /** So many more of them. */ added: '' })
  const { canSave, scroll } = useEditedRecord({
    load: () => getCouponInfo({ id }),
    fill({ coupon_title, coupon_limit }) {
      const limit = limitOf(coupon_limit)
      take({ title: coupon_title, isLimited: limit !== undefined, limit: limit ?? '' })
    },
    isNew,
  })

  const { save, faults, maySave } = useSave({
    may: isNew ? 'couponAdd' : 'couponEdit',
    ...(!isNew && { about: ['coupon', id] }),
  })
  async function confirm() {
    const wrong = isNew
      ? couponFaults(form)
      : [
          form.added !== '' && Number(form.added) < 1 && ({ at: 'added', text: 'pages.market.addNumTip' } as const),
          limitFault(form),
        ]
    const { unknown } = await save({
      checks: () => checksOf(wrong),
      ...(!isNew && { question: question('common.change') }),
      indicator: 'mask',
      send: () =>
        isNew
          ? createCoupon(newCoupon(form))
          : updateCoupon({ id, title: form.title, num: form.added, limit: storedLimit(form) }),
      done: t('tips.setSuccess'),
      backAfter: 700,
    })
    if (unknown) form.added = '' // they may be there already: another try must not add them again
  }
  return { isNew, form, canSave, maySave, scroll, faults, confirm }
}
