import { asIs, labelled, locale, t } from '@/language'
import { checkOperatePermission, isClerk } from '@/session/permission'
import type { Saving } from '@/shared/page/useSave'

export const mayRestock = (): boolean => isClerk() || checkOperatePermission('replenish')

/** The only refusal that helps the user: the machine has no clerk. */
const noClerk = '未分配补货员'

/**
 * The options that all restocking passes to `save`. `machine`: names the machine without a clerk, if there is only one.
 * `sayNoClerk`: shows that message in another way.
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
