import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { isAllowed, isClerk } from '@/session/permission'
import { useSave, type Saved, type Saving } from '@/shared/page/useSave'
import { tell } from '@/ui/overlay/dialog'

/** The one refusal that tells the user what to do, so it is shown as the server words it: the machine has no clerk. */
const noClerk = '未分配补货员'

interface Restocking extends Pick<Saving<void>, 'checks' | 'question' | 'backAfter'> {
  send: () => Promise<Answer<void>>
  /** A machine without a clerk is told in a dialog instead of in passing. */
  dialog?: boolean
}

/** Asks, restocks and tells the outcome: for clerks, and for whom the menu leads there. `about` is that of `useSave`. */
export function useRestock(about?: readonly (string | number)[]) {
  const { save, maySave } = useSave({ about, may: () => isClerk() || isAllowed('replenish') })
  const restock = ({ dialog = false, ...saving }: Restocking): Promise<Saved<void>> =>
    save({
      ...saving,
      indicator: true,
      done: t('pages.replenish.replenishSuccess'),
      refused(msg) {
        if (msg !== noClerk) return { text: t('tips.operateError'), duration: 1500 }
        return dialog ? void tell(msg) : msg
      },
    })
  return { restock, maySave }
}
