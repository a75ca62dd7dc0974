import type { MerchantRecord } from '@/api/account'
import { textOf } from '@/api/oddReplies'
import { shownDay } from '@/domain/dates'
import { picked } from '@/domain/records'
import type { FieldGroups } from '@/shared/page/useForm'

export const enterprise = 2
export const institution = 3
/** The kinds of merchants, in the order of their codes, from 1 on. */
export const merchantTypes = [
  'pages.personal.individual',
  'pages.personal.enterprise',
  'pages.personal.governmentInstitutions',
] as const

const ofCompany = 2
/** The kinds of bank accounts, in the order of their codes, from 1 on. */
export const accountTypes = ['pages.personal.forPrivate', 'pages.personal.forPublic'] as const

/** The certificates of public institutions. */
export const certificates = ([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13] as const).map(n => ({
  code: `CERTIFICATE_TYPE_${2387 + n}`,
  title: `pages.personal.companyType${n}` as const,
}))

/** The stored text for "no last day". */
export const forEver = '长期'

/** The form's fields for the identity card. Those named `add_…` are also in the record. */
export const blankIdentity = {
  add_idcard_front: '',
  add_idcard_reverse: '',
  add_idcard_name: '',
  add_idcard_number: '',
  firstDay: '',
  lastDay: '',
  /** Shows the rows below the pictures. */
  showsIdentity: false,
}
export type Identity = typeof blankIdentity

/** The form of the first registration step: the merchant and his bank account. */
export const blankApplication = {
  add_merchant_type: 1,
  ...blankIdentity,
  add_license: '',
  add_license_number: '',
  add_license_name: '',
  licenceRegion: [] as readonly string[],
  add_license_street: '',
  add_cert_type: certificates[0]!.code,
  showsLicence: false,
  /** The company and its legal representative, as read from the licence. */
  readCompany: '',
  readRepresentative: '',
  add_settlement: ofCompany,
  add_bankcard: '',
  add_bankcard_number: '',
  add_bankcard_title: '',
  bankRegion: [] as readonly string[],
  add_branchcard_title: '',
  add_bankcard_name: '',
  showsBank: false,
}
export type Application = typeof blankApplication
/**
 * Fields that are merged together if the first one has changed (see `useForm`): those of each paper, then those that depend on the
 * bank or on a region.
 */
export const applicationGroups: FieldGroups<Application> = [
  ['add_idcard_number', 'add_idcard_front', 'add_idcard_reverse', 'add_idcard_name', 'firstDay', 'lastDay'],
  ['add_license_number', 'add_license', 'add_license_name', 'licenceRegion', 'add_license_street'],
  [
    'add_bankcard_number',
    'add_bankcard',
    'add_bankcard_title',
    'bankRegion',
    'add_branchcard_title',
    'add_bankcard_name',
  ],
  ['add_bankcard_title', 'bankRegion', 'add_branchcard_title'],
  ['bankRegion', 'add_branchcard_title'],
  ['licenceRegion', 'add_license_street'],
]

/** The form of the second step: the shop and its contact. */
export const blankShop = {
  add_agent_title: '',
  region: [] as readonly string[],
  add_agent_street: '',
  add_agent_door: '',
  add_agent_indoor: '',
  add_agent_mobile: '',
  add_agent_email: '',
  /** Sent by SMS, to verify the phone number. */
  code: '',
}
export type Shop = typeof blankShop
export const shopGroups: FieldGroups<Shop> = [['region', 'add_agent_street']]

type Stored = Partial<MerchantRecord>
/** The server may store "null" for an empty text. */
const storedText = (value: unknown) => (value === 'null' ? '' : textOf(value))
/** Province, city and district, without missing names at the end. */
const regionOf = (...names: unknown[]): readonly string[] =>
  storedText(names[0]) ? names.slice(0, names.findLastIndex(name => storedText(name)) + 1).map(storedText) : []
/** The fields that a form has in common with the record, as texts. */
function textsOf(record: Stored, blank: object) {
  const names = Object.keys(blank).filter(name => name.startsWith('add_')) as (keyof Stored)[]
  return Object.fromEntries(names.map(name => [name, storedText(record[name])]))
}
const orUndefined = (text: string | undefined) => text || undefined

export const validityOf = ({ firstDay, lastDay }: Identity): string => `${firstDay},${lastDay}`.replaceAll('-', '')

/** Only a company's account has a name. */
export const hasAccountName = ({ add_merchant_type, add_settlement }: Application): boolean =>
  add_merchant_type > 1 && add_settlement === ofCompany

/** Maps the record to the first step; empty if there is none. */
export function applicationOf(record: Stored): Partial<Application> {
  if (!isFilled(record)) return {}
  const [firstDay = '', lastDay = ''] = storedText(record.add_idcard_validity).split(',').map(shownDay)
  return {
    ...textsOf(record, blankApplication),
    add_merchant_type: Number(record.add_merchant_type) || 1,
    firstDay,
    lastDay,
    showsIdentity: Boolean(storedText(record.add_idcard_front)),
    licenceRegion: regionOf(record.add_license_pro, record.add_license_city, record.add_license_area),
    add_cert_type: storedText(record.add_cert_type) || blankApplication.add_cert_type,
    showsLicence: Boolean(storedText(record.add_license)),
    add_settlement: Number(record.add_settlement) || ofCompany,
    bankRegion: regionOf(record.add_bankcard_pro, record.add_bankcard_city, record.add_bankcard_area),
    showsBank: Boolean(storedText(record.add_bankcard)),
  }
}

/** The fields that the first step sends. Those that don't apply to the kind of merchant have no value. */
export function recordOf(form: Application) {
  const { add_merchant_type } = form
  const hasLicence = add_merchant_type > 1
  const ofLicence = (text: string | undefined) => (hasLicence ? orUndefined(text) : undefined)
  const [add_license_pro, add_license_city, add_license_area] = form.licenceRegion
  const [add_bankcard_pro, add_bankcard_city, add_bankcard_area] = form.bankRegion
  return {
    ...picked(form, [
      'add_merchant_type',
      'add_idcard_front',
      'add_idcard_reverse',
      'add_idcard_name',
      'add_idcard_number',
      'add_bankcard',
      'add_bankcard_number',
      'add_bankcard_title',
      'add_branchcard_title',
    ]),
    add_idcard_validity: validityOf(form),
    add_license: ofLicence(form.add_license),
    add_license_number: ofLicence(form.add_license_number),
    add_license_name: ofLicence(form.add_license_name),
    add_license_pro: ofLicence(add_license_pro),
    add_license_city: ofLicence(add_license_city),
    add_license_area: ofLicence(add_license_area),
    add_license_street: ofLicence(form.add_license_street),
    add_settlement: hasLicence ? form.add_settlement : 1,
    add_bankcard_pro,
    add_bankcard_city,
    add_bankcard_area,
    add_bankcard_name: hasAccountName(form) ? orUndefined(form.add_bankcard_name) : undefined,
    add_cert_type: add_merchant_type === institution ? form.add_cert_type : undefined,
  }
}

/** Maps the record to the second step; empty if there is no shop. */
export function shopOf(record: Stored): Partial<Shop> {
  if (!storedText(record.add_agent_title)) return {}
  const region = regionOf(record.add_agent_pro, record.add_agent_city, record.add_agent_area)
  return { ...textsOf(record, blankShop), region: region.map(name => name.replaceAll(' ', '')) }
}
/** The fields that the second step adds. */
export function shopRecordOf({ region, code: _, ...shop }: Shop) {
  const [add_agent_pro, add_agent_city, add_agent_area] = region
  return { ...shop, add_agent_pro, add_agent_city, add_agent_area }
}

const fieldsOf = <T extends object>(sent: T) => Object.keys(sent) as (keyof T & string)[]
const applicationFields = fieldsOf(recordOf(blankApplication))
const shopFields = fieldsOf(shopRecordOf(blankShop))

/** Whether the first step was saved. */
export const isFilled = (record: Stored): record is MerchantRecord => Boolean(storedText(record.add_idcard_number))
/** Whether both steps were saved, so that the record can be submitted. */
export const isWhole = (record: Stored): record is MerchantRecord =>
  isFilled(record) && Boolean(storedText(record.add_agent_title))
/** The stored fields of the first step. Later steps send them back unchanged. */
export const storedApplication = (record: MerchantRecord) => picked(record, applicationFields)
/** The stored shop, if there is one. A step that doesn't send it back deletes it. */
export const storedShop = (record: Stored) => (storedText(record.add_agent_title) ? picked(record, shopFields) : {})
