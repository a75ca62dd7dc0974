import { getValidationNum, saveData } from '@/api/merchant'
import { whyLost } from '@/api/operation'
import { t } from '@/language'
import { nav, useOnTop } from '@/navigation/pageStack'
import { useDraft } from '@/shared/merchant/useDraft'
import { usePapers } from '@/shared/merchant/usePapers'
import { useReadRegistration } from '@/shared/merchant/useRegistration'
import { checksOf } from '@/shared/page/formFault'
import { useSave } from '@/shared/page/useSave'
import { isOperator } from '@/session/permission'
import { toast } from '@/ui/notice'
import { addressFault, nameFault, shopFaults } from './checks'
import { blankShop, shopOf, shopRecordOf, shopGroups, storedApplication } from './merchantRecord'
import { readFilled } from './readMerchant'
import { awaitCode, secondsLeft } from './smsCountdown'

const wrongCode = '验证失败：手机号码错误或者验证码错误或者验证码过期'

/** The second step of the mainland registration. */
export function useShop() {
  const draft = useDraft('mainland shop', blankShop, shopGroups)
  const form = draft.values
  const { value, scroll, foot, save, maySave, faults } = useReadRegistration({
    form: draft,
    load: readFilled,
    fill: shopOf,
  })
  const { paper } = usePapers(draft)

  const isOnTop = useOnTop()
  /** Reports an error when the user leaves the field. */
  const checkLeft = (find: typeof nameFault) => () => {
    const found = isOnTop() && find(form)
    if (found) toast(t(found.text), { duration: 2000 })
  }

  const { save: send } = useSave({ record: ['phone code'], may: isOperator })
  async function askForCode() {
    const mobile = form.add_agent_mobile
    const { done } = await send({
      checks: () => [mobile.length < 6 && t('tips.pleaseFillInPhone')],
      send: () => getValidationNum({ mobile }),
    })
    if (done && !secondsLeft.value) awaitCode()
  }

  async function next() {
    const { done } = await save({
      checks: () => checksOf(shopFaults(form)),
      indicator: 'mask',
      send: () =>
        saveData({ ...storedApplication(value.value!), ...shopRecordOf(form), code: form.code, agreeProtocol: 2 }),
      done: () => (isOnTop() ? '' : t('tips.operateSuccess')),
      refused: msg => t(msg === wrongCode ? 'pages.personal.checkFailTip' : 'tips.saveError'),
      unknown: whyLost,
    })
    if (!done) return
    draft.take({ code: '' }) // a code is valid only once
    draft.accepted()
    if (isOnTop()) void nav.open('profile/dataFillIn/checkData')
  }

  return {
    form,
    scroll,
    papers: { door: paper('add_agent_door'), indoor: paper('add_agent_indoor') },
    checkName: checkLeft(nameFault),
    checkAddress: checkLeft(addressFault),
    secondsLeft,
    askForCode,
    faults,
    maySave,
    foot,
    next,
  }
}
