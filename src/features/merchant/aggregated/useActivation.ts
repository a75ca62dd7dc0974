import { reactive } from 'vue'
import { settleDiyIn } from '@/api/merchant'
import { whyLost } from '@/api/operation'
import { t } from '@/language'
import { usePagePath, usePageQuery } from '@/navigation/pageStack'
import { businessRegions, type Region } from '@/shared/merchant/regions'
import { useRegistration } from '@/shared/merchant/useRegistration'
import { merchantKinds, settledIn } from './registration'
import { acceptRepeated, passed, refusal } from './repeated'

/** Purposes for which the payment aggregator can be enabled, by the server's numbers. */
const orders = 1
const renewals = 2

const firstOf = ([place]: readonly Region[] = []): string[] => (place ? [place.text, ...firstOf(place.children)] : [])

/** Enables the payment aggregator for the purpose that the page's address names. */
export function useActivation() {
  const style = usePagePath().includes('/renewPay') ? renewals : (usePageQuery().text('style') ?? orders)
  const form = reactive({ kind: 0, region: [] as readonly string[] })

  /** Selects the first region by default. Resolves with whether the regions have loaded. */
  async function fill(): Promise<boolean> {
    const isThere = await businessRegions.read()
    if (!form.region.length) form.region = firstOf(businessRegions.tree.value)
    return isThere
  }
  void fill()

  const { save, busy, maySave } = useRegistration()
  const submit = () =>
    save({
      indicator: 'mask',
      send: [
        async () => ((await fill()) ? passed : refusal(t('tips.loadFail'))),
        () =>
          acceptRepeated(settleDiyIn({ style, mer_type: merchantKinds[form.kind]!.value, ...settledIn(form.region) })),
      ],
      done: t('pages.personal.openSuccess'),
      unknown: whyLost,
      backAfter: 1500,
    })
  return { form, submit, busy, maySave }
}
