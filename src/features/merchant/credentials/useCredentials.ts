import { aomenTaiwanPutData, malaysiaPutData, type MalaysianConfig } from '@/api/merchant'
import { t } from '@/language'
import { nav, useOnTop } from '@/navigation/pageStack'
import { useDraft } from '@/shared/merchant/useDraft'
import { useRegistration } from '@/shared/merchant/useRegistration'
import { checksOf } from '@/shared/page/formFault'
import { providers, type ProviderCode } from './providers'

/** Submits the credentials that the operator has at a payment provider. Never loads those that the platform already has. */
export function useCredentials(pay_type: ProviderCode) {
  const { credentials, stored } = providers[pay_type]
  const keys = credentials.map(({ key }) => key)
  const draft = useDraft<Record<string, string>>(
    `credentials ${pay_type}`,
    Object.fromEntries(keys.map(key => [key, ''])),
  )
  const { save, busy, maySave, faults } = useRegistration(draft)
  const isOnTop = useOnTop()

  async function submit() {
    const { done } = await save({
      checks: () =>
        checksOf(credentials.map(({ key, is, fault }) => !is.test(draft.values[key]!) && { at: key, text: fault })),
      indicator: 'mask',
      send: () =>
        pay_type === 'MYR'
          ? malaysiaPutData(draft.values as Record<keyof MalaysianConfig, string>)
          : aomenTaiwanPutData({
              pay_type,
              bocmacau: JSON.stringify(draft.values, stored ?? keys),
            }),
      // The next page reports the success.
      done: () => (isOnTop() ? '' : t('pages.personal.applyTip')),
      refused: { text: t('tips.submitError'), duration: 1500 },
    })
    if (!done) return
    draft.accepted()
    if (isOnTop()) void nav.redirect('profile/updateSuccess/updateSuccess', { pay_type })
  }
  return { values: draft.values, faults, busy, maySave, submit }
}
