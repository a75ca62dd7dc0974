import type { AggregatorRegistration } from '@/api/merchant'
import { textOf } from '@/api/oddReplies'
import { picked, sameId } from '@/domain/records'
import type { TextKey } from '@/language'
import type { FormFault } from '@/shared/page/formFault'
import type { FieldGroups } from '@/shared/page/useForm'

/** This number and those in the lists below are the payment aggregator's. */
export const enterprise = 1
export const merchantTypes = [
  { value: enterprise, title: 'pages.personal.enterprise' },
  { value: 2, title: 'pages.personal.miniature' },
] as const
export const accountTypes = [
  { value: 1, title: 'pages.personal.forPublic' },
  { value: 2, title: 'pages.personal.forPrivate' },
] as const
export const merchantKinds = [
  { value: 1, title: 'pages.personal.governmentOrgans' },
  { value: 2, title: 'pages.personal.governmentEnterprise' },
  { value: 3, title: 'pages.personal.privateEnterprise' },
  { value: 4, title: 'pages.personal.foreignEnterprise' },
  { value: 5, title: 'pages.personal.individualBusiness' },
  { value: 7, title: 'pages.personal.governmentInstitutions' },
  { value: 8, title: 'pages.personal.miniature' },
] as const
type Types = readonly { value: number; title: TextKey }[]
/** The position of a stored value; -1 if it is unknown. */
export const positionOf = (types: Types, value: unknown): number => types.findIndex(type => sameId(type.value, value))
/** The title of a stored value, by default the first. */
export const titleOf = (types: Types, value: unknown): TextKey => (types[positionOf(types, value)] ?? types[0]!).title
/** A stored value for the form, by default the first. An unknown one stays as it is. */
const valueOf = (types: Types, value: unknown): number =>
  types[positionOf(types, value)]?.value ?? ((value || types[0]!.value) as number)

/** The aggregator's value for "no last day". */
export const forEver = '20991231'
export const storedDay = (day: string): string => day.replaceAll('-', '')
/** A day that was read from a picture; empty if invalid. */
export const readDay = (text: string): string => (/^\d{8}$/.test(text) ? text : '')

/** The first step of the form, with the fields and formats of the aggregator's record. */
const blankRegistration = {
  entry_mer_type: enterprise as number,
  usr_phone: '',
  cont_name: '',
  cont_phone: '',
  customer_email: '',
  mer_name: '',
  mer_short_name: '',
  license_code: '',
  reg_addr: '',
  cust_addr: '',
  cust_tel: '',
  mer_start_valid_date: '',
  mer_valid_date: '',
  legal_name: '',
  legal_idno: '',
  legal_mp: '',
  legal_start_cert_id_expires: '',
  legal_id_expires: '',
  card_id_mask: '',
  card_name: '',
  bank_acct_type: accountTypes[0].value as number,
  prov_code_name: '',
  area_code_name: '',
  agent_adapay_bank: '',
  agent_adapay_front: '',
  agent_adapay_back: '',
  agent_adapay_license: '',
}
type Registration = typeof blankRegistration
const registrationFields = Object.keys(blankRegistration) as (keyof Registration)[]

/** Both steps of the form, and its progress. */
export const blankApplication = {
  ...blankRegistration,
  /** Whether the rows below the papers' pictures show. */
  showsMerchant: false,
  showsIdentity: false,
  showsBank: false,
  /** The position in `merchantKinds`; -1 if none is chosen. */
  kind: -1,
  region: [] as readonly string[],
  storePicture: '',
  roomPicture: '',
  progress: {
    step: 1,
    /** The last registration that this form has sent, by `textsOf`, and whether it has sent the settlement. */
    registered: '',
    isSettled: false,
    /** The pictures of the submitted papers, as JSON. */
    handedIn: '',
    /** The titles of those that the server refused. */
    refused: [] as readonly TextKey[],
  },
}
export type Application = typeof blankApplication
/** Fields that are merged together if the first one has changed (see `useForm`). */
export const applicationGroups: FieldGroups<Application> = [
  ['license_code', 'agent_adapay_license', 'mer_name', 'mer_start_valid_date', 'mer_valid_date'],
  [
    'legal_idno',
    'agent_adapay_front',
    'agent_adapay_back',
    'legal_name',
    'legal_start_cert_id_expires',
    'legal_id_expires',
  ],
  ['card_id_mask', 'agent_adapay_bank', 'card_name', 'bank_acct_type', 'prov_code_name', 'area_code_name'],
  ['prov_code_name', 'area_code_name'],
]
export const isEnterprise = ({ entry_mer_type }: Registration): boolean => entry_mer_type === enterprise

/** Maps the aggregator's record to the form; empty if there is none. */
export function formOf(record: Partial<AggregatorRegistration>): Partial<Application> {
  if (!Object.keys(record).length) return {}
  const texts = Object.fromEntries(registrationFields.map(name => [name, textOf(record[name])]))
  return {
    ...texts,
    entry_mer_type: valueOf(merchantTypes, record.entry_mer_type),
    bank_acct_type: valueOf(accountTypes, record.bank_acct_type),
    showsMerchant: true,
    showsIdentity: true,
    showsBank: true,
  }
}
export const recordOf = (form: Registration): Registration => picked(form, registrationFields)
/** The registration as JSON, without its pictures, which the second step sends again. */
export const textsOf = (form: Registration): string =>
  JSON.stringify(recordOf(form), (name, value: unknown) => (name.startsWith('agent_adapay') ? undefined : value))

/** Some cities have no districts. */
export const settledIn = ([province = '', city = '', district = '']: readonly string[]) => ({
  province_code_name: province,
  city_code_name: city,
  district_code_name: district,
})

export interface Finding extends FormFault<keyof Application> {
  /** The property that shows the field's row. */
  shownBy?: 'showsMerchant' | 'showsIdentity' | 'showsBank' | undefined
}
type Rule = readonly [at: Finding['at'], text: TextKey, shownBy?: Finding['shownBy']]

/** The required fields of each step, in the order of the page. */
const registrationRules: readonly Rule[] = [
  ['usr_phone', 'pages.personal.registerPhoneTip'],
  ['cont_name', 'pages.personal.contactNameTip'],
  ['cont_phone', 'pages.personal.contactPhoneTip'],
  ['customer_email', 'tips.pleaseFillInEmail'],
  ['agent_adapay_license', 'pages.personal.merchantImgTip'],
  ['mer_name', 'pages.personal.merchantNameTip', 'showsMerchant'],
  ['mer_short_name', 'pages.personal.merchantShortNameTip', 'showsMerchant'],
  ['cust_tel', 'pages.personal.merchantPhoneTip', 'showsMerchant'],
  ['mer_start_valid_date', 'pages.personal.merchantValidityStartTip', 'showsMerchant'],
  ['mer_valid_date', 'pages.personal.merchantValidityEndTip', 'showsMerchant'],
  ['license_code', 'pages.personal.businessLicenseCodeTip', 'showsMerchant'],
  ['reg_addr', 'pages.personal.registerAddressTip', 'showsMerchant'],
  ['cust_addr', 'pages.personal.businessAddressTip', 'showsMerchant'],
  ['agent_adapay_front', 'pages.personal.idcardFrontTip'],
  ['agent_adapay_back', 'pages.personal.idcardBackTip'],
  ['legal_name', 'pages.personal.legalNameTip', 'showsIdentity'],
  ['legal_idno', 'pages.personal.legalCertificatesNumTip', 'showsIdentity'],
  ['legal_start_cert_id_expires', 'pages.personal.idcardExpiryDateTip', 'showsIdentity'],
  ['legal_id_expires', 'pages.personal.idcardExpiryDateTip', 'showsIdentity'],
  ['legal_mp', 'pages.personal.legalCertificatesPhoneTip', 'showsIdentity'],
  ['agent_adapay_bank', 'pages.personal.bankCardFrontTip'],
  ['card_id_mask', 'pages.personal.bankCardNumTip', 'showsBank'],
  ['card_name', 'pages.personal.bankNameTip', 'showsBank'],
  ['prov_code_name', 'tips.pleaseSelectRegion', 'showsBank'],
]
const settlementRules: readonly Rule[] = [
  ['storePicture', 'pages.personal.storePicturesTip'],
  ['roomPicture', 'pages.personal.shopHeadImgTip'],
  ['kind', 'pages.personal.merchantKindTip'],
  ['region', 'pages.personal.settledRegionTip'],
]
/** The fields that only enterprises have. */
const ofEnterprise: readonly Finding['at'][] = [
  'agent_adapay_license',
  'mer_start_valid_date',
  'mer_valid_date',
  'license_code',
  'roomPicture',
]

const isMissing = (value: unknown) => value === -1 || String(value).trim() === ''
function firstMissing(form: Application, rules: readonly Rule[]): Finding | undefined {
  const found = rules.find(([at]) => isMissing(form[at]) && (isEnterprise(form) || !ofEnterprise.includes(at)))
  return found && { at: found[0], text: found[1], shownBy: found[2] }
}
export const missingInRegistration = (form: Application): Finding | undefined => firstMissing(form, registrationRules)
export const missingInSettlement = (form: Application): Finding | undefined => firstMissing(form, settlementRules)
