/*
 * Finds what is wrong in the registration forms and lists it in the order of the checks, so that
 * the first entry that isn't false is the fault to show first. A check that passes or doesn't
 * apply leaves false in the list, so callers must skip those. Where a field has two checks, the
 * one for an empty field comes before the one for its content, because an empty text fails both.
 * The identity checks stand alone for renewals and also open the list of the first step.
 */
import { isMailAddress } from '@/domain/mailAddress'
import type { TextKey } from '@/language'
import type { FormFault, FormFaults } from '@/shared/page/formFault'
import { enterprise, hasAccountName, type Application, type Identity, type Shop } from './merchantRecord'

/**
 * Works for texts and for region lists, since both have a length. The cast hides other types from
 * the compiler: a number has no length and would count as missing. A text of spaces counts as
 * filled.
 */
const missing =
  <Fields extends object>(form: Fields) =>
  <At extends keyof Fields & string>(at: At, text: TextKey): FormFault<At> | false =>
    !(form[at] as string | readonly string[]).length && { at, text }

/**
 * Counts characters: "中山路" has 3 and is too short, "中山路188号" has 7 and passes.
 */
const tooShort = (address: string) => address.length < 5

/** `isRenewal`: the name and the number stay the same. */
export function identityFaults(form: Identity, isRenewal = false): FormFaults<keyof Identity> {
  // The days below are compared as texts, so both need the same year-month-day form. Equal days
  // are a fault, and so is an empty last day, as no text sorts before an empty one.
  const lacks = missing(form)
  return [
    lacks('add_idcard_front', 'pages.personal.idcardFrontTip'),
    lacks('add_idcard_reverse', 'pages.personal.idcardBackTip'),
    !isRenewal && lacks('add_idcard_name', 'pages.personal.idCardNameTip'),
    !isRenewal && lacks('add_idcard_number', 'pages.personal.idcardNumberTip'),
    // "长期", for no last day, sorts after every date.
    !(form.firstDay && form.firstDay < form.lastDay) && {
      at: form.firstDay ? 'lastDay' : 'firstDay',
      text: 'pages.personal.idcardExpiryDateTip',
    },
  ]
}

export function applicationFaults(form: Application): FormFaults<keyof Application> {
  const lacks = missing(form)
  // Merchants of type 3 also need the licence picture, but the other licence fields and the
  // account name are demanded of type 2 only.
  const isEnterprise = form.add_merchant_type === enterprise
  return [
    ...identityFaults(form),
    form.add_merchant_type > 1 && lacks('add_license', 'pages.personal.businessLicenseFrontTip'),
    isEnterprise && lacks('add_license_number', 'pages.personal.businessLicenseNumTip'),
    isEnterprise && lacks('add_license_name', 'pages.personal.companyNameTip'),
    isEnterprise && lacks('licenceRegion', 'tips.pleaseSelectRegion'),
    isEnterprise && lacks('add_license_street', 'pages.personal.addressDetailTip'),
    isEnterprise &&
      tooShort(form.add_license_street) && { at: 'add_license_street', text: 'pages.personal.addressDetailTip1' },
    lacks('add_bankcard', 'pages.personal.bankCardFrontTip'),
    lacks('add_bankcard_number', 'pages.personal.bankCardAccountTip'),
    lacks('add_bankcard_title', 'pages.personal.openBankTip'),
    lacks('bankRegion', 'pages.personal.openAccountRegionTip'),
    lacks('add_branchcard_title', 'pages.personal.openOtherBankTip'),
    isEnterprise && hasAccountName(form) && lacks('add_bankcard_name', 'pages.personal.openAccountNameTip'),
  ]
}

/** `nameFault` and `addressFault` also show when the user leaves the field. */
export const nameFault = ({ add_agent_title }: Shop): FormFault<keyof Shop> | false =>
  !/[\u4e00-\u9fa5]/.test(add_agent_title) && { at: 'add_agent_title', text: 'pages.personal.merchantNameTip1' }
export const addressFault = ({ add_agent_street }: Shop): FormFault<keyof Shop> | false =>
  tooShort(add_agent_street) && { at: 'add_agent_street', text: 'pages.personal.addressDetailTip1' }

/**
 * An empty phone number gives two faults, first the missing one, then the one for fewer than 6
 * characters.
 */
export function shopFaults(form: Shop): FormFaults<keyof Shop> {
  const lacks = missing(form)
  return [
    lacks('add_agent_title', 'pages.personal.merchantNameTip'),
    nameFault(form),
    lacks('region', 'tips.pleaseSelectRegion'),
    lacks('add_agent_street', 'pages.personal.addressDetailTip'),
    addressFault(form),
    lacks('add_agent_door', 'pages.personal.doorPhotoTip'),
    lacks('add_agent_indoor', 'pages.personal.indoorPhotoTip'),
    lacks('add_agent_mobile', 'tips.pleaseFillInPhone'),
    form.add_agent_mobile.length < 6 && { at: 'add_agent_mobile', text: 'pages.system.phoneNumTip' },
    lacks('add_agent_email', 'tips.pleaseFillInEmail'),
    !isMailAddress(form.add_agent_email) && { at: 'add_agent_email', text: 'pages.personal.emailNumberTip1' },
    lacks('code', 'pages.login.pleaseFillInCode'),
  ]
}
