import type { MerchantRecord } from '@/api/account'
import { textOf } from '@/api/oddReplies'
import { placeOf, t, type TextKey } from '@/language'
import { facts } from '@/shared/facts/facts'
import { enterprise, merchantTypes } from '../mainland/merchantRecord'

/** The stored path may contain blanks. */
const paper = (title: TextKey, path: unknown) => ({ title: t(title), path: textOf(path).replaceAll(' ', '') })

export function merchantFacts(record: Partial<MerchantRecord>) {
  const type = Number(record.add_merchant_type)
  const title = merchantTypes[type - 1]
  return {
    merchant: facts(
      ['pages.personal.merchantType', title && t(title)],
      ['pages.personal.merchantName', record.add_agent_title],
      ['pages.personal.area', placeOf(record.add_agent_pro, record.add_agent_city, record.add_agent_area)],
      ['common.addressDetail', record.add_agent_street],
    ),
    settlement: facts(
      [type === 1 ? 'pages.personal.cardholderName' : 'pages.personal.legalName', record.add_idcard_name],
      ['pages.personal.idcardNumber', record.add_idcard_number],
      ['pages.personal.bankCardAccount', record.add_bankcard_number],
      ['pages.personal.openBank', record.add_bankcard_title],
      [
        'pages.personal.openAccountRegion',
        placeOf(record.add_bankcard_pro, record.add_bankcard_city, record.add_bankcard_area),
      ],
      ['pages.personal.openOtherBank', record.add_branchcard_title],
      type === enterprise &&
        Number(record.add_settlement) === 2 && ['pages.personal.openAccountName', record.add_bankcard_name],
      ['pages.market.phoneNumber', record.add_agent_mobile],
      type === enterprise && ['pages.personal.businessLicenseNum', record.add_license_number],
    ),
    papers: [
      paper('pages.personal.idcardFront', record.add_idcard_front),
      paper('pages.personal.idcardBack', record.add_idcard_reverse),
      paper('pages.personal.bankCardFront', record.add_bankcard),
    ],
    shop: [
      { title: t('pages.personal.doorPhoto'), path: record.add_agent_door },
      { title: t('pages.personal.indoorPhoto'), path: record.add_agent_indoor },
    ],
  }
}
