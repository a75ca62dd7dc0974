import { t } from '@/language'
import { checkOperatePermission, isClerk } from '@/session/permission'
import type { Saving } from '@/shared/page/useSave'
import { tell } from '@/ui/overlay/dialog'

/** Clerks restock, and those whom the menu leads there. */
export const mayRestock = (): boolean => isClerk() || checkOperatePermission('replenish')

/** The one refusal that tells the user what to do, so it is shown as the server words it: the machine has no clerk. */
const noClerk = '未分配补货员'

/** How every restocking goes on and what it comes to; `sayNoClerk` tells that the machine has no clerk. */
export const restocking = (sayNoClerk?: typeof tell) =>
  ({
    indicator: true,
    done: t('pages.replenish.replenishSuccess'),
    refused(msg) {
      if (msg !== noClerk) return { text: t('tips.operateError'), duration: 1500 }
      return sayNoClerk ? void sayNoClerk(msg) : msg
    },
  }) satisfies Partial<Saving<void>>
