/*
 * Supplies the actions for rows of coupons, along with the state that shows a coupon's code.
 * Ending a coupon goes through `save`, which is given `changed`, whereas showing the code only
 * sets two local refs, and editing and stock open other pages with the coupon's id.
 */
import { ref, shallowRef } from 'vue'
import { downloadCoupon, stopCoupon, type CouponRecord } from '@/api/marketing'
import { t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'
import { useReportLink } from '@/shared/period/useReportLink'
import { isEnded } from './couponState'

/** `changed` runs when a coupon may have changed. */
export function useCouponActions(changed: () => unknown) {
  /** The coupon whose code shows, or has shown last. */
  const coded = shallowRef<CouponRecord>()
  // Separate from `coded`, so hiding the code needn't clear the coupon it belongs to.
  const showsCode = ref(false)
  function showCode(coupon: CouponRecord) {
    coded.value = coupon
    showsCode.value = true
  }
  const giveLink = useReportLink()
  const { save } = useSave({ changed })

  const end = ({ coupon_id, coupon_title }: CouponRecord) =>
    save({
      called: coupon_title,
      rows: [coupon_id],
      question: t('own.coupon.end'),
      danger: true,
      indicator: true,
      send: () => stopCoupon({ id: coupon_id }),
      done: t('tips.operateSuccess'),
    })

  const actions = useRowActions<CouponRecord>(
    coupon => coupon.coupon_title,
    coupon => {
      // Here 1 means offline. `Number` lets the value arrive as text or as a number. An offline
      // coupon gets a download in place of the QR code, so a row offers one or the other.
      const isOffline = Number(coupon.coupon_online) === 1
      const { coupon_id, received } = coupon
      // An action that doesn't apply leaves false in its place.
      return [
        {
          title: t('common.edit'),
          right: 'couponEdit',
          run: () => nav.open('managementItem_12/couponAdd/couponAdd', { coupon_id, received }),
        },
        {
          title: t('own.pageTitles.couponStock'),
          right: 'couponEdit',
          run: () => nav.open('managementItem_12/coupon/couponStock', { coupon_id }),
        },
        !isOffline && {
          title: t('pages.market.createQrCode'),
          right: 'couponEdit',
          run: () => showCode(coupon),
        },
        isOffline && {
          title: t('common.download'),
          right: 'couponEdit',
          // The request is wrapped in a function, so it isn't made while the actions are being
          // built.
          run: () => giveLink(() => downloadCoupon({ id: coupon_id }), t('tips.exportError')),
        },
        !isEnded(coupon) && {
          title: t('pages.advertisement.end'),
          right: 'couponDelete',
          danger: true,
          run: () => end(coupon),
        },
      ]
    },
    row => row.coupon_id,
  )
  return { ...actions, coded, showsCode }
}
