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
import { t } from '@/language'
import { entries, nav, useOnTop } from '@/navigation/pageStack'
import { accountRegions, businessRegions, type RegionList } from '@/shared/merchant/regions'
import { useDraft } from '@/shared/merchant/useDraft'
import { fullBankName, usePapers } from '@/shared/merchant/usePapers'
import { useReadRegistration } from '@/shared/merchant/useRegistration'
import { usePageWaits } from '@/ui/onTheWay'
import {
  accountTypes,
  applicationThings,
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
  type Application,
  type Finding,
} from './registration'
import { orRepeated, passed, refusal } from './repeated'

const underReview = 2
/** The refusal of a paper that says that all of them have been handed in. */
const alreadyHandedIn = '操作失败：商户基础数据的当前审核状态是P,不允许上传材料'
const personalCentre = 'profile/profile/profile'
type PaperField = Extract<keyof Application, `agent_adapay_${string}` | `${string}Picture`>

const idEnd = ({ end_date }: RecognisedText) => (end_date === '长期' ? forEver : readDay(end_date))

/** Registers an operator with the aggregated-payment provider, then has him settled there with his papers. */
export function useApplication() {
  const draft = useDraft('aggregated', blankApplication, applicationThings)
  const form = draft.values
  let isStored = false
  const { scroll, foot, save, maySave, faults } = useReadRegistration({
    form: draft,
    async load(forSave) {
      const answer = await orNone(getMerchantInfo(), {})
      // An old card would go over one that was changed on another phone.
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
  // A new paper of the first step, and one that could not be sent on an earlier visit, is seen before anything goes out.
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
  const waits = usePageWaits()
  /** All is done, and the page is about to leave. */
  const isLeaving = ref(false)

  /** What this form has sent may be under review by now: that would keep the rest from being sent. */
  async function isFree(type: 1 | 2, sent: 'isRegistered' | 'isSettled', wait: string): Promise<Answer<void>> {
    if (form.progress[sent]) return passed
    const answer = await accountFind({ type })
    if (answer.lost) return answer
    return answer.state === underReview ? refusal(wait) : passed
  }
  async function isComplete(find: (form: Application) => Finding | undefined, regions: RegionList) {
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
  /** Notes that something was sent, also where no reply says so. */
  async function noting(sent: Partial<Application['progress']>, asked: Promise<Answer<void>>) {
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
        () => isFree(1, 'isRegistered', t('pages.personal.registerWait')),
        () => isComplete(missingInRegistration, accountRegions),
        () => {
          sent = registration()
          return noting({ isRegistered: true }, orRepeated(accountOpening(recordOf(form))))
        },
      ],
      unknown: whyLost,
    })
    // Who left meanwhile, opened the form again and changed it has yet to send that.
    if (done && !isWaiting.value && registration() === sent) step.value = 2
  }

  /** One paper after the other; most refusals of one don't keep the rest back. */
  function handIn(): (() => Promise<Answer<void>>)[] {
    let sent = form
    let handedIn = ''
    let isOver = false
    const send =
      (picture_type: string, field: PaperField, judge = (_: Answer<void>): Answer<void> => passed) =>
      async () => {
        const picture_path = sent[field]
        if (isOver || !picture_path) return passed
        const answer = await addLicence({ picture_type, picture_path })
        return answer.lost ? answer : judge(answer)
      }
    return [
      async () => {
        sent = { ...form } // who leaves meanwhile can change the form
        handedIn = JSON.stringify(Object.values(papers).map(({ value }) => value.picture))
        return passed
      },
      send('05', 'agent_adapay_bank', answer => {
        if (answer.msg !== alreadyHandedIn || answer.state !== 0) return passed
        isOver = form.progress.handedIn === handedIn // the reply that would have said so was lost
        return isOver ? passed : answer
      }),
      send('02', 'agent_adapay_front', answer => answer),
      send('03', 'agent_adapay_back'),
      send('01', 'agent_adapay_license'),
      send('04', 'storePicture'),
      send('99', 'roomPicture'),
      async () => (isOver ? passed : noting({ handedIn }, submitLicence())),
    ]
  }
  async function submit() {
    const { done } = await save({
      indicator: 'mask',
      send: [
        () => isFree(2, 'isSettled', t('pages.personal.settledWait')),
        () => isComplete(missingInSettlement, businessRegions),
        () =>
          noting(
            { isSettled: true },
            orRepeated(settleIn({ mer_type: merchantKinds[form.kind]!.value, ...settledIn(form.region) })),
          ),
        ...handIn(),
      ],
      done: t('pages.personal.submitSuccessWait'),
      unknown: whyLost,
    })
    if (!done) return
    // What was changed meanwhile is a new application.
    form.progress = { ...blankApplication.progress, step: step.value }
    draft.take({ progress: form.progress })
    draft.accepted()
    isLeaving.value = true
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
    canSend: computed(() => !foot.value.disabled && !waits.value && !isLeaving.value),
    register,
    submit,
  }
}
