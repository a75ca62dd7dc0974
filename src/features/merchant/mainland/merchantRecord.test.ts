/*
 * Checks that stored records survive the way into the forms and back, and that the forms report
 * their faults in the expected order. The round trips spread a mapped record over a blank form,
 * turn it back and compare it with the start. The fault tests begin with a blank form and fill in
 * one step at a time, noting the first fault each time. The records and step lists at the top of
 * each part are shared, so a change to one affects several tests.
 */
import { describe, expect, it } from 'vitest'
import {
  blankApplication,
  blankShop,
  applicationOf,
  recordOf,
  shopOf,
  shopRecordOf,
  certificates,
  type Application,
} from './merchantRecord'
import type { FormFault, FormFaults } from '@/shared/page/formFault'
import { applicationFaults, shopFaults } from './checks'

/**
 * The validity holds two days without dashes, joined by a comma. The form splits it into firstDay
 * and lastDay, and validityOf joins them again.
 */
const identity = {
  add_idcard_front: '/front.jpg',
  add_idcard_reverse: '/back.jpg',
  add_idcard_name: 'Alex Wang',
  add_idcard_number: '33010019900101123X',
  add_idcard_validity: '20200101,20400101',
}
const account = {
  add_bankcard: '/card.jpg',
  add_bankcard_number: '6222020200012345678',
  add_bankcard_title: 'Merchants Bank',
  add_bankcard_pro: 'Zhejiang',
  add_bankcard_city: 'Hangzhou',
  add_bankcard_area: 'Xihu',
  add_branchcard_title: 'Merchants Bank Xihu branch',
}
const licence = {
  add_license: '/licence.jpg',
  add_license_number: '91330100MA2ABCDE0X',
  add_license_name: 'Daily Fresh Store',
  add_license_pro: 'Zhejiang',
  add_license_city: 'Hangzhou',
  add_license_area: 'Binjiang',
  add_license_street: '188 Harbor Road',
}
/**
 * Settlement must be 1 here, because recordOf sends 1 for type 1 whatever the form holds.
 */
const individual = { add_merchant_type: 1, ...identity, ...account, add_settlement: 1 }
/**
 * The account name comes back only because the type is above 1 and the settlement is 2.
 */
const enterprise = { ...individual, add_merchant_type: 2, ...licence, add_settlement: 2, add_bankcard_name: '每日鲜' }
/**
 * The certificate code is sent for type 3 only. This one is the seventh in the list: 2387 + 7 =
 * 2394.
 */
const institution = {
  ...individual,
  add_merchant_type: 3,
  add_license: '/licence.jpg',
  add_settlement: 2,
  add_cert_type: 'CERTIFICATE_TYPE_2394',
}
/**
 * The forms of "empty" that a stored field may have, including the text "null".
 */
const nothing = ['', null, 'null', undefined]

describe('sends back unchanged the record of', () => {
  it.each([
    ['an individual', individual],
    ['an individual whose identity card never expires', { ...individual, add_idcard_validity: '20200101,长期' }],
    ['an enterprise', enterprise],
    ['an enterprise with a private account', { ...enterprise, add_settlement: 1, add_bankcard_name: undefined }],
    ['a public institution', institution],
    [
      'a public institution with the details of its licence',
      { ...institution, ...licence, add_bankcard_name: '博物馆' },
    ],
    ['an individual whose bank is in a region without a city', { ...individual, add_bankcard_city: '' }],
    ['an institution with an unknown certificate', { ...institution, add_cert_type: 'CERTIFICATE_TYPE_1' }],
  ])('%s', (_, record) => {
    // The blank form supplies fields that the record lacks, such as readCompany. toEqual ignores
    // keys whose value is undefined, so fields that recordOf leaves without a value need not be in
    // the expected record.
    expect(recordOf({ ...blankApplication, ...applicationOf(record) })).toEqual(record)
  })
  it.each(nothing)('an individual, but leaves out empty fields that arrive as %j', none => {
    const empty = Object.fromEntries(Object.keys(licence).map(name => [name, none]))
    const record = { ...individual, ...empty, add_bankcard_name: none, add_cert_type: none }
    // The cast is needed because the record type doesn't admit all the empty values.
    expect(recordOf({ ...blankApplication, ...applicationOf(record as object) })).toEqual(individual)
  })
  it('a shop', () => {
    const shop = {
      add_agent_title: '每日鲜',
      add_agent_pro: 'Zhejiang',
      add_agent_city: 'Hangzhou',
      add_agent_area: 'Xihu',
      add_agent_street: '188 Harbor Road',
      add_agent_door: '/door.jpg',
      add_agent_indoor: '/room.jpg',
      add_agent_mobile: '13800138000',
      add_agent_email: 'demo@example.com',
    }
    // The code is in the blank form but not in the result, since shopRecordOf takes it out. The
    // region names contain no spaces, which shopOf would remove.
    expect(shopRecordOf({ ...blankShop, ...shopOf(shop) })).toEqual(shop)
  })
})

it('drops licence and company account when a merchant becomes an individual', () => {
  // The form still holds the licence, the account name and settlement 2; only the type changes.
  // recordOf must drop the first two and send settlement 1.
  const form = { ...blankApplication, ...applicationOf(enterprise), add_merchant_type: 1 }
  expect(recordOf(form)).toEqual(individual)
})
it("has the payment provider's codes for certificates", () => {
  // Compares only the number of certificates and the two ends: 2387 + 1 = 2388 and 2387 + 13 =
  // 2400.
  expect(certificates.map(({ code, title }) => `${code} ${title}`)).toMatchObject({
    length: 13,
    0: 'CERTIFICATE_TYPE_2388 pages.personal.companyType1',
    12: 'CERTIFICATE_TYPE_2400 pages.personal.companyType13',
  })
})

/** Makes the changes one by one. Returns the first error before each, and after the last. */
function errorsOf<Form extends object>(form: Form, find: (form: Form) => FormFaults<string>, steps: Partial<Form>[]) {
  // Evaluated anew after each step, as the form changes in place. The search skips the false
  // entries of passed checks.
  const text = () => (find(form).find(Boolean) as FormFault<string> | undefined)?.text
  // The text before the first step is included, so the result has one entry more than there are
  // steps.
  const texts = [text()]
  for (const step of steps) {
    // Changes the caller's object and keeps earlier steps, so callers pass a copy of the blank
    // form, which other tests share.
    Object.assign(form, step)
    texts.push(text())
  }
  // Keeps what follows the last dot: "pages.personal.doorPhotoTip" becomes "doorPhotoTip". A form
  // without faults stays undefined.
  return texts.map(text => text?.replace(/^.*\./, ''))
}
const region = ['Zhejiang', 'Hangzhou', 'Xihu']

describe('reports the errors of the first registration page from top to bottom', () => {
  // Each step cures the fault at the same position in identityTexts, except that the dates take
  // three steps.
  const ofIdentity: Partial<Application>[] = [
    { add_idcard_front: '/front.jpg' },
    { add_idcard_reverse: '/back.jpg' },
    { add_idcard_name: 'Alex Wang' },
    { add_idcard_number: '330100' },
    { firstDay: '2020-01-01' },
    { lastDay: '2020-01-01' },
    { lastDay: '长期' },
  ]
  // The expiry text comes three times: without a first day, without a last day, and with both days
  // equal. Only "长期" ends it, as it sorts after "2020-01-01".
  const identityTexts = [
    'idcardFrontTip',
    'idcardBackTip',
    'idCardNameTip',
    'idcardNumberTip',
    'idcardExpiryDateTip',
    'idcardExpiryDateTip',
    'idcardExpiryDateTip',
  ]
  const ofAccount: Partial<Application>[] = [
    { add_bankcard: '/card.jpg' },
    { add_bankcard_number: '62220202' },
    { add_bankcard_title: 'Merchants Bank' },
    { bankRegion: region },
    { add_branchcard_title: 'Xihu branch' },
  ]
  const accountTexts = [
    'bankCardFrontTip',
    'bankCardAccountTip',
    'openBankTip',
    'openAccountRegionTip',
    'openOtherBankTip',
  ]
  it('for an individual', () => {
    expect(errorsOf({ ...blankApplication }, applicationFaults, [...ofIdentity, ...ofAccount])).toEqual([
      ...identityTexts,
      ...accountTexts,
      undefined,
    ])
  })
  it('for an enterprise', () => {
    // The blank form has settlement 2, so an account name is still missing after the bank steps.
    // The last step cures that by switching to settlement 1 instead of giving a name.
    const steps: Partial<Application>[] = [
      ...ofIdentity,
      { add_license: '/licence.jpg' },
      { add_license_number: '9133' },
      { add_license_name: '每日鲜' },
      { licenceRegion: region },
      { add_license_street: '中山路' },
      { add_license_street: '中山路188号' },
      ...ofAccount,
      { add_settlement: 1 },
    ]
    expect(errorsOf({ ...blankApplication, add_merchant_type: 2 }, applicationFaults, steps)).toEqual([
      ...identityTexts,
      'businessLicenseFrontTip',
      'businessLicenseNumTip',
      'companyNameTip',
      'pleaseSelectRegion',
      'addressDetailTip',
      'addressDetailTip1',
      ...accountTexts,
      'openAccountNameTip',
      undefined,
    ])
  })
  it('for a public institution, whose licence needs only a picture', () => {
    // Settlement stays 2 and no account name is given, yet no fault remains, because that check is
    // for enterprises.
    const steps = [...ofIdentity, { add_license: '/licence.jpg' }, ...ofAccount]
    expect(errorsOf({ ...blankApplication, add_merchant_type: 3 }, applicationFaults, steps)).toEqual([
      ...identityTexts,
      'businessLicenseFrontTip',
      ...accountTexts,
      undefined,
    ])
  })
})

it('reports the errors of the second registration page from top to bottom', () => {
  // Title, street, phone and email are each set twice, first to a value that is filled but fails
  // the second check. "13800" has 5 characters and fails, "138000" has 6 and passes.
  const steps = [
    { add_agent_title: 'Daily 24' },
    { add_agent_title: 'Daily 鲜' },
    { region },
    { add_agent_street: '中山路' },
    { add_agent_street: '中山路188号' },
    { add_agent_door: '/door.jpg' },
    { add_agent_indoor: '/room.jpg' },
    { add_agent_mobile: '13800' },
    { add_agent_mobile: '138000' },
    { add_agent_email: 'demo@example' },
    { add_agent_email: 'me+shop@my-shop.online' },
    { code: '123456' },
  ]
  expect(errorsOf({ ...blankShop }, shopFaults, steps)).toEqual([
    'merchantNameTip',
    'merchantNameTip1',
    'pleaseSelectRegion',
    'addressDetailTip',
    'addressDetailTip1',
    'doorPhotoTip',
    'indoorPhotoTip',
    'pleaseFillInPhone',
    'phoneNumTip',
    'pleaseFillInEmail',
    'emailNumberTip1',
    'pleaseFillInCode',
    undefined,
  ])
})
