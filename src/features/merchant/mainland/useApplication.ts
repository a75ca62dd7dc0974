import { nextTick } from 'vue'
import { saveData } from '@/api/merchant'
import { whyLost } from '@/api/operation'
import { t } from '@/language'
import { nav, useOnTop } from '@/navigation/pageStack'
import { useDraft } from '@/shared/merchant/useDraft'
import { fullBankName, usePapers } from '@/shared/merchant/usePapers'
import { useReadRegistration } from '@/shared/merchant/useRegistration'
import { checksOf } from '@/shared/page/formFault'
import { applicationFaults } from './checks'
import {
  applicationOf,
  applicationGroups,
  blankApplication,
  isFilled,
  recordOf,
  storedShop,
  type Application,
} from './merchantRecord'
import { readFilled, readMerchant } from './readMerchant'
import { useIdentityPapers } from './useIdentityPapers'

/**
 * Asks the user to confirm names that differ from those recognised on the licence. The server doesn't store the recognised names,
 * so a loaded licence always needs confirmation.
 */
function mismatch(form: Application) {
  const cancelText = t('common.change')
  const { add_merchant_type, add_license_name, add_idcard_name } = recordOf(form)
  if (add_merchant_type === 1) return undefined
  if (add_license_name !== form.readCompany) return { content: t('pages.personal.mismatchTip'), cancelText }
  if (add_idcard_name !== form.readRepresentative) return { content: t('pages.personal.mismatchTip1'), cancelText }
  return undefined
}

/** The first step of the mainland registration. */
export function useApplication() {
  const draft = useDraft('mainland', blankApplication, applicationGroups)
  const form = draft.values
  let isStored = false
  const { value, scroll, foot, save, faults } = useReadRegistration({
    form: draft,
    // Once there was a record, a reply without one is an error: saving would delete the stored shop.
    load: forSave => (forSave && isStored ? readFilled() : readMerchant()),
    fill(record) {
      isStored ||= isFilled(record)
      return applicationOf(record)
    },
  })

  const noted = () => t('pages.personal.noted')
  const { paper, empty } = usePapers(draft)
  let bankBefore = ''
  const papers = {
    ...useIdentityPapers(draft, noted),
    licence: paper('add_license', {
      kind: 'licence',
      fill: ({ bizlicense_no, bizlicense_shopname, bizlicense_username }) => ({
        add_license_number: bizlicense_no,
        add_license_name: bizlicense_shopname,
        readCompany: bizlicense_shopname,
        readRepresentative: bizlicense_username,
      }),
      filled: () => (form.showsLicence = true),
      confirmText: noted,
    }),
    card: paper('add_bankcard', {
      kind: 'bankCard',
      // Shows the old number, if there is one, while the new card is being read.
      stored: () => (form.showsBank ||= Boolean(form.add_bankcard_number)),
      fill({ card_no, bank_name }) {
        bankBefore = form.add_bankcard_title
        return { add_bankcard_number: card_no, add_bankcard_title: fullBankName(bank_name) }
      },
      filled() {
        // Another bank has other branches.
        if (form.add_bankcard_title !== bankBefore) form.add_branchcard_title = ''
        return (form.showsBank ||= Boolean(form.add_bankcard_number))
      },
      confirmText: noted,
    }),
    /** The permit of a company's account, which the server can't read. */
    permit: paper('add_bankcard', { stored: () => (form.showsBank = true) }),
  }
  function changeType(position: number) {
    if (form.add_merchant_type === position + 1) return
    form.add_merchant_type = position + 1
    empty('add_bankcard')
    form.showsBank = false
  }

  const isOnTop = useOnTop()
  /** Shows hidden rows, since the error may be in one of them. */
  async function showRows() {
    form.showsIdentity ||= Boolean(form.add_idcard_front && form.add_idcard_reverse)
    form.showsLicence ||= Boolean(form.add_license)
    form.showsBank ||= Boolean(form.add_bankcard)
    await nextTick()
  }
  async function next() {
    if (applicationFaults(form).some(Boolean)) await showRows()
    const { done } = await save({
      checks: () => checksOf(applicationFaults(form)),
      question: () => mismatch(form),
      indicator: 'mask',
      send: () => saveData({ ...recordOf(form), ...storedShop(value.value!), agreeProtocol: 1 }),
      done: () => (isOnTop() ? '' : t('tips.operateSuccess')),
      refused: t('pages.personal.checkInfoTip'),
      unknown: whyLost,
    })
    if (!done) return
    draft.accepted()
    if (isOnTop()) void nav.open('profile/dataFillIn/dataFillInNext')
  }

  return {
    form,
    scroll,
    papers,
    changeType,
    faults,
    foot,
    next,
  }
}
