/*
 * Tells the two kinds of gift apart by the page's path; a path outside payGift counts as new
 * users.
 */
import { usePagePath } from '@/navigation/pageStack'

/** `type` is the server's number. */
export const giftKinds = {
  newUser: { type: 2, editor: 'managementItem_12/newUserGift/newUserGiftDetail' },
  paid: { type: 3, editor: 'managementItem_12/payGift/payGiftDetail' },
} as const

export const useGiftKind = () =>
  usePagePath().startsWith('/managementItem_12/payGift/') ? giftKinds.paid : giftKinds.newUser
