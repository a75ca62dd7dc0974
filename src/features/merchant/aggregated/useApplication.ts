import { computed, nextTick, ref, watch } from 'vue'
import {
  accountFind,
  accountOpening,
  addLicence,
  getMerchantInfo,
  settleIn,
  submitLicence,
  type RecognisedText,
} from '@/api/merchant'
import { isNothing } from '@/api/oddReplies'
import { orNone, whyLost, type Answer } from '@/api/operation'
import { t, type TextKey } from '@/language'
import { entries, nav, useOnTop } from '@/navigation/pageStack'
import { accountKey } from '@/session/agent'
import { accountRegions, businessRegions, type RegionList } from '@/shared/merchant/regions'
import { useDraft } from '@/shared/merchant/useDraft'
import { fullBankName, usePapers } from '@/shared/merchant/usePapers'
import { useReadRegistration } from '@/shared/merchant/useRegistration'
import { useIsPending } from '@/ui/pending'
import {
  accountTypes,
  applicationGroups,
  blankApplication,
  enterprise,
  forEver,
  formOf,
  merchantKinds,
  missingInRegistration,
  missingInSettlement,
  readDay,
  recordOf,
  settledIn,
  textsOf,
  type Application,
  type Finding,
} from './registration'
import { acceptRepeated, passed, refusal } from './repeated'

const underReview = 2
/** The server's refusal of a paper once all were submitted. */
const alreadyHandedIn = '操作失败：商户基础数据的当前审核状态是P,不允许上传材料'
const personalCentre = 'profile/profile/profile'
/** The aggregator's numbers for the papers, in the order in which they are sent. */
const paperTypes = [
  ['05', 'agent_adapay_bank', 'pages.personal.bankCardFront'],
  ['02', 'agent_adapay_front', 'pages.personal.idcardFront'],
  ['03', 'agent_adapay_back', 'pages.personal.idcardBack'],
  ['01', 'agent_adapay_license', 'pages.personal.businessLicenseFront'],
  ['04', 'storePicture', 'pages.personal.storePictures'],
  ['99', 'roomPicture', 'pages.personal.shopHeadImg'],
] as const

const idEnd = ({ end_date }: RecognisedText) => (end_date === '长期' ? forEver : readDay(end_date))

/** Registers an operator with the payment aggregator, then submits his region and his papers for settlement. */
export function useApplication() {
  const draft = useDraft('aggregated', blankApplication, applicationGroups)
  const form = draft.values
  let isStored = false
  const { scroll, foot, save, maySave, faults } = useReadRegistration({
    form: draft,
    async load(forSave) {
      const answer = await orNone(getMerchantInfo(), {})
      // The server may return nothing although the record still exists. Saving could then overwrite changes from another phone.
      const isGone = forSave && isStored && answer.ok && isNothing(answer.value)
      return isGone ? { ...answer, ok: false, msg: '' } : answer
    },
    fill(record) {
      isStored ||= !isNothing(record)
      return formOf(record)
    },
  })
  const step = computed({ get: () => form.progress.step, set: now => (form.progress.step = now) })

  const { paper, isWaiting } = usePapers(draft)
  const hasBothSides = () => Boolean(form.agent_adapay_front && form.agent_adapay_back)
  const showIdentity = () => void (form.showsIdentity ||= hasBothSides())
  const papers = {
    licence: paper('agent_adapay_license', {
      kind: 'licence',
      stored: () => (form.showsMerchant = true),
      fill: ({ bizlicense_no, bizlicense_shopname, bizlicense_username }) => ({
        license_code: bizlicense_no,
        mer_name: bizlicense_shopname || bizlicense_username,
      }),
    }),
    front: paper('agent_adapay_front', {
      kind: 'identityFront',
      stored: showIdentity,
      fill: ({ name, id }) => ({ legal_name: name, legal_idno: id }),
      filled: hasBothSides,
    }),
    back: paper('agent_adapay_back', {
      kind: 'identityBack',
      stored: showIdentity,
      fill: read => ({ legal_start_cert_id_expires: readDay(read.start_date), legal_id_expires: idEnd(read) }),
      filled: hasBothSides,
    }),
    card: paper('agent_adapay_bank', {
      kind: 'bankCard',
      stored: () => (form.showsBank = true),
      fill: ({ card_no, bank_name }) => ({ card_id_mask: card_no, card_name: fullBankName(bank_name) }),
    }),
    store: paper('storePicture'),
    room: paper('roomPicture'),
  }
  // If the first step has a new picture, even one that failed to upload, the step must be sent again.
  watch(
    () => [papers.licence, papers.front, papers.back, papers.card].some(({ value }) => value.isReading || value.unsent),
    isNew => isNew && (step.value = 1),
    { immediate: true },
  )

  function changeType(value: number) {
    if (value === form.entry_mer_type) return
    form.entry_mer_type = value
    form.bank_acct_type = accountTypes[value === enterprise ? 0 : 1].value
    form.showsMerchant = value !== enterprise
  }

  const isOnTop = useOnTop()
  const waits = useIsPending()
  /** Everything is sent, and the page is about to close. */
  const isSubmitted = ref(false)

  /** Refuses while the aggregator reviews an earlier application, unless the form only repeats its own. */
  async function checkReview(type: 1 | 2, isRepeated: boolean, wait: string): Promise<Answer<void>> {
    if (isRepeated) return passed
    const answer = await accountFind({ type })
    if (answer.lost) return answer
    return answer.state === underReview ? refusal(wait) : passed
  }
  /** Refuses if a required field is missing, and shows the error. */
  async function checkFields(find: (form: Application) => Finding | undefined, regions: RegionList) {
    const found = find(form)
    const isOfRegion = found?.at === 'prov_code_name' || found?.at === 'region'
    if ((!found || isOfRegion) && !(await regions.read())) return refusal(t('tips.loadFail'))
    if (!found) return passed
    const { at, text, shownBy } = found
    if (shownBy) form[shownBy] = true
    await nextTick()
    faults[at] = { text: t(text) }
    return refusal(t(text))
  }
  /** Records that something was sent, even if the reply was lost. */
  async function recordSent(sent: Partial<Application['progress']>, asked: Promise<Answer<void>>) {
    const answer = await asked
    if (answer.ok || answer.lost === 'failed') Object.assign(form.progress, sent)
    return answer
  }

  async function register() {
    const registration = () => JSON.stringify(recordOf(form))
    let sent = ''
    const { done } = await save({
      indicator: 'mask',
      send: [
        () => checkReview(1, form.progress.registered === textsOf(form), t('pages.personal.registerWait')),
        () => checkFields(missingInRegistration, accountRegions),
        () => {
          sent = registration()
          return recordSent({ registered: textsOf(form) }, acceptRepeated(accountOpening(recordOf(form))))
        },
      ],
      unknown: whyLost,
    })
    // If the user has reopened and changed the form meanwhile, he has to send this step again.
    if (done && !isWaiting.value && registration() === sent) step.value = 2
  }

  /**
   * Sends the papers in sequence, then submits them. A refused paper doesn't stop the others, except the front of the identity
   * card. The user reads which ones were refused once all are submitted.
   */
  async function submitPapers(): Promise<Answer<void>> {
    const account = accountKey()
    const sent = { ...form } // the user may leave and change the form meanwhile
    const handedIn = JSON.stringify(Object.values(papers).map(({ value }) => value.picture))
    const refused: TextKey[] = []
    for (const [picture_type, field, title] of paperTypes) {
      const picture_path = sent[field]
      if (!picture_path) continue
      const answer = await acceptRepeated(addLicence({ picture_type, picture_path }))
      if (answer.lost || accountKey() !== account) return answer
      // A success if an earlier attempt submitted the same papers, and its reply was lost.
      if (answer.state === 0 && answer.msg === alreadyHandedIn)
        return form.progress.handedIn === handedIn ? passed : answer
      if (answer.ok) continue
      if (field === 'agent_adapay_front') return answer
      refused.push(title)
    }
    return recordSent({ handedIn, refused }, submitLicence())
  }
  async function submit() {
    const { done } = await save({
      indicator: 'mask',
      send: [
        () => checkReview(2, form.progress.isSettled, t('pages.personal.settledWait')),
        () => checkFields(missingInSettlement, businessRegions),
        () =>
          recordSent(
            { isSettled: true },
            acceptRepeated(settleIn({ mer_type: merchantKinds[form.kind]!.value, ...settledIn(form.region) })),
          ),
        submitPapers,
      ],
      done: () =>
        form.progress.refused.length
          ? { dialog: t('own.papers.refused', [form.progress.refused.map(title => t(title)).join('\n')]) }
          : t('pages.personal.submitSuccessWait'),
      unknown: whyLost,
    })
    if (!done) return
    // Later changes belong to a new application.
    form.progress = { ...blankApplication.progress, step: step.value }
    draft.take({ progress: form.progress })
    draft.accepted()
    isSubmitted.value = true
    await new Promise(resolve => setTimeout(resolve, 1500))
    if (!isOnTop()) return
    if (entries.some(({ address }) => address === personalCentre)) nav.back(undefined, personalCentre)
    else void nav.redirect(personalCentre)
  }

  return {
    form,
    step,
    scroll: computed(() => ({ ...scroll.value, top: step.value })),
    papers,
    changeType,
    faults,
    maySave,
    canSend: computed(() => !foot.value.disabled && !waits.value && !isSubmitted.value),
    register,
    submit,
  }
}
