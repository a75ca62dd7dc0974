import { asIs, labelled, locale, t } from '@/language'
import { checkOperatePermission, isClerk } from '@/session/permission'
import type { Saving } from '@/shared/page/useSave'

/** Clerks restock, and those whom the menu leads there. */
export const mayRestock = (): boolean => isClerk() || checkOperatePermission('replenish')

/** The one refusal that tells the user what to do: a machine has no clerk. */
const noClerk = '未分配补货员'

/**
 * How every restocking goes on and what it comes to. `machine` is the name of the machine that has no clerk, where no other one
 * can be meant; `sayNoClerk` tells it in another way.
 */
export const restocking = (machine?: string, sayNoClerk?: (words: string) => unknown) =>
  ({
    indicator: true,
    done: t('pages.replenish.replenishSuccess'),
    refused(msg) {
      if (msg !== noClerk) return { text: t('tips.operateError'), duration: 1500 }
      const text = t('own.noClerk')
      // Chinese readers get the server's own words.
      const words = machine && locale.value !== 'zh' ? labelled(asIs(machine), text) : text
      return sayNoClerk ? void sayNoClerk(words) : words
    },
  }) satisfies Partial<Saving<void>>
