import { reactive } from 'vue'
import { getBankCode } from '@/api/merchant'
import { whyLost } from '@/api/operation'
import { asIs, phrase, t } from '@/language'
import { nav, useOnTop } from '@/navigation/pageStack'
import { useBankCodePick } from '@/shared/merchant/pickBank'
import { toast, useLoading } from '@/ui/notice'
import { ask, tell } from '@/ui/overlay/dialog'

/** Looks up the interbank number of a branch. */
export function useBankCode() {
  const { choose } = useBankCodePick()
  const isOnTop = useOnTop()
  const loading = useLoading()
  const form = reactive({ bank: '', region: [] as readonly string[], branch: '' })

  async function search() {
    const { bank, region, branch } = form
    if (!bank || !region.length || !branch) return toast(t('tips.pleaseComplete'), { duration: 2000 })
    const endLoading = loading(undefined, { mask: 'exceptBack' })
    const answer = await getBankCode({
      add_branchcard_title: branch,
      add_bankcard_title: bank,
      add_bankcard_pro: region[0],
      add_bankcard_city: region[1],
    })
    endLoading()
    if (!isOnTop() || answer.lost === 'signed out') return
    if (answer.lost) return toast(whyLost(answer), { duration: 2000 })
    if (answer.ok) {
      await tell(phrase('pages.personal.interbankNumSearchSuccess', '：', asIs(answer.value)))
      choose(answer.value)
    } else if (await ask({ content: t('pages.personal.interbankNumSearchFail') })) nav.back()
  }
  return { form, search }
}
