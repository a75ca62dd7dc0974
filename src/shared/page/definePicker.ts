import { t } from '@/language'
import { nav, usePicking } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import type { PageQuery } from '@/navigation/query'
import { toast } from '@/ui/notice'

/**
 * Defines a page that picks something for another one. The caller awaits `pick`, which opens the page and resolves with the choice,
 * or undefined. The page reads what it was given with `useGiven`. If the browser reloads it, only what `queryOf` has put into the
 * address is left.
 */
export const definePicker = <Given extends object, Chosen>(
  path: PagePath,
  queryOf: (given: Given) => PageQuery | undefined = () => undefined,
) => ({
  pick: (given: Given): Promise<Chosen | undefined> => nav.open<Chosen>(path, queryOf(given), given),
  useGiven() {
    const { given, answer } = usePicking<Given, Chosen>()
    return {
      /** Undefined if no page has called `pick`: this one was reloaded, or its address typed. */
      given,
      /** Closes the page with the choice. If no page waits for it, tells the user instead. */
      choose: answer ?? (() => toast(t('own.picker.nobodyWaits'), { duration: 2500 })),
    }
  },
})
