import { asIs, labelled, locale, t } from '@/language'
import { checkOperatePermission, isClerk } from '@/session/permission'
import type { Saving } from '@/shared/page/useSave'

export const mayRestock = (): boolean => isClerk() || checkOperatePermission('replenish')

/** The only refusal that the user can act on: the machine has no clerk. */
const noClerk = '未分配补货员'

/**
 * The options that all restocking passes to `save`. If there is no clerk, the message names the `machine`. With `sayNoClerk`, the
 * caller shows that message.
 */
export const restockOptions = (machine?: string, sayNoClerk?: (words: string) => unknown) =>
  ({
    indicator: true,
    done: t('pages.replenish.replenishSuccess'),
    refused(msg) {
      if (msg !== noClerk) return { text: t('tips.operateError'), duration: 1500 }
      const text = t('own.noClerk')
      // In Chinese, the message stays as the server sends it.
      const words = machine && locale.value !== 'zh' ? labelled(asIs(machine), text) : text
      return sayNoClerk ? void sayNoClerk(words) : words
    },
  }) satisfies Partial<Saving<void>>
