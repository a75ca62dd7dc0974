import { definePicker } from '../page/definePicker'

/** The page's query: 1 lists banks, 2 a bank's branches in a city. Province and city are names, not ids. */
type Offer = { bank_type: 1; adapay?: 1 } | { bank_type: 2; province_id: string; city_id: string; bank_name: string }

const banks = definePicker<Offer, string>('profile/bank/bank', offer => offer)
const codes = definePicker<object, string>('profile/bank/bankCode')

/** Lets the user pick a bank, or type a missing one. `aggregated`: only banks that the aggregated-payment provider knows. */
export const pickBank = ({ aggregated = false } = {}): Promise<string | undefined> =>
  banks.pick({ bank_type: 1, ...(aggregated && { adapay: 1 }) })
/** Lets the user pick a bank's branch in a region's city. */
export const pickBranch = (bank_name: string, [province_id = '', city_id = '']: readonly string[]) =>
  banks.pick({ bank_type: 2, province_id, city_id, bank_name })
/** Lets the user look up the interbank number of a branch. */
export const pickBankCode = (): Promise<string | undefined> => codes.pick({})

/** For the pickers' pages. */
export const useBankPick = banks.useGiven
export const useBankCodePick = codes.useGiven
