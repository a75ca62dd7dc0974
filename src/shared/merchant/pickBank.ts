import { definePicker } from '../page/definePicker'

/** What the page offers, as its address says it: banks, or the branches of one in a city. Places go by their names. */
type Offer = { bank_type: 1; adapay?: 1 } | { bank_type: 2; province_id: string; city_id: string; bank_name: string }

const banks = definePicker<Offer, string>('profile/bank/bank', offer => offer)
const codes = definePicker<object, string>('profile/bank/bankCode')

/**
 * Lets the user choose a bank; undefined when he comes back without, '' when he wants none. `aggregated`: one of those that the
 * aggregated-payment provider knows.
 */
export const pickBank = ({ aggregated = false } = {}): Promise<string | undefined> =>
  banks.pick({ bank_type: 1, ...(aggregated && { adapay: 1 }) })
/** Lets him choose a branch of a bank, in the city of a region. */
export const pickBranch = (bank_name: string, [province_id = '', city_id = '']: readonly string[]) =>
  banks.pick({ bank_type: 2, province_id, city_id, bank_name })
/** Has the interbank number of a branch looked up. */
export const pickBankCode = (): Promise<string | undefined> => codes.pick({})

/** For the pages on which they are chosen. */
export const useBankPick = banks.useGiven
export const useBankCodePick = codes.useGiven
