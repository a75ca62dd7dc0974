import { t } from '@/language'
import { nav, usePicking } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import type { PageQuery } from '@/navigation/query'
import { toast } from '@/ui/notice'

/**
 * Defines a page on which the user picks something for another page. `pick` opens it, and resolves with the choice or undefined.
 * The page itself calls `useGiven`. A browser reload loses `given`, but keeps the page's address with the query from `queryOf`.
 */
export const definePicker = <Given extends object, Chosen>(
  path: PagePath,
  queryOf: (given: Given) => PageQuery | undefined = () => undefined,
) => ({
  pick: (given: Given): Promise<Chosen | undefined> => nav.open<Chosen>(path, queryOf(given), given),
  useGiven() {
    const { given, answer } = usePicking<Given, Chosen>()
    return {
      /** Undefined if the page was reloaded, or its address typed. */
      given,
      /** Closes the page with the choice. If no page waits for it, tells the user instead. */
      choose: answer ?? (() => toast(t('own.picker.nobodyWaits'), { duration: 2500 })),
    }
  },
})
