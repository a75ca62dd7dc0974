import { t } from '@/language'
import { nav, useAsker } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import type { PageQuery } from '@/navigation/query'
import { toast } from '@/ui/notice'

/**
 * A page that chooses something for another one. The page that needs it awaits `pick`, which opens this one and gives back
 * what was chosen, or undefined; the page itself reads by `useGiven` what it was given, and hands over the choice. What
 * `queryOf` puts into the address is there after a reload, too.
 */
export const definePicker = <Given extends object, Chosen>(
  path: PagePath,
  queryOf: (given: Given) => PageQuery | undefined = () => undefined,
) => ({
  pick: (given: Given): Promise<Chosen | undefined> => nav.open<Chosen>(path, queryOf(given), given),
  useGiven() {
    const { given, answer } = useAsker<Given, Chosen>()
    return {
      /** Missing when nobody asked: the page was reloaded, or its address typed. */
      given,
      /** Goes back with the choice; says so when nobody waits for one. */
      choose: answer ?? (() => toast(t('own.picker.nobodyWaits'), { duration: 2500 })),
    }
  },
})
