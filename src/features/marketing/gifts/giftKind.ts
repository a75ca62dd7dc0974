import { usePagePath } from '@/navigation/pageStack'

/** Gifts for new users, and gifts after a purchase: by the `type` under which the server keeps them. */
export const giftKinds = {
  newUser: { type: 2, editor: 'managementItem_12/newUserGift/newUserGiftDetail' },
  paid: { type: 3, editor: 'managementItem_12/payGift/payGiftDetail' },
} as const

/** The kind that the page's address stands for. */
export const useGiftKind = () =>
  usePagePath().startsWith('/managementItem_12/payGift/') ? giftKinds.paid : giftKinds.newUser
