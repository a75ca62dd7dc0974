import { t } from '@/language'
import { nav, useAsker } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import { toast } from '@/ui/notice'

/**
 * A page that chooses something for another one. The page that needs it awaits `pick`, which opens this one and gives back
 * what was chosen, or undefined; the page itself reads by `useGiven` what it was given, and hands over the choice.
 */
export const definePicker = <Given extends object, Chosen>(path: PagePath) => ({
  pick: (given: Given): Promise<Chosen | undefined> => nav.open<Chosen>(path, undefined, given),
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
