import { getData, type MerchantRecord } from '@/api/account'
import { mapped, orNone, type Answer } from '@/api/operation'
import { isFilled } from './merchantRecord'

/** The operator's merchant record; empty if there is none. */
export const readMerchant = async (): Promise<Answer<Partial<MerchantRecord>>> =>
  orNone(
    getData.merchant().then(answer => mapped(answer, ({ merchant }) => merchant)),
    {},
  )

/** Fails if the registration's first step was never saved. */
export async function readFilled(): Promise<Answer<MerchantRecord>> {
  const answer = await readMerchant()
  if (!answer.ok) return answer
  const { value } = answer
  return isFilled(value) ? { ...answer, value } : { ...answer, ok: false, msg: '' }
}
