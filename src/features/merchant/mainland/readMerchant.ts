import { getData, type MerchantRecord } from '@/api/account'
import { mapped, orNone, type Answer } from '@/api/operation'
import { isFilled } from './merchantRecord'

/** What the server holds of the operator as a merchant; empty while that is nothing. */
export const readMerchant = async (): Promise<Answer<Partial<MerchantRecord>>> =>
  orNone(
    getData.merchant().then(answer => mapped(answer, ({ merchant }) => merchant)),
    {},
  )

/** For what stands on the first step: without that it is a refusal. */
export async function readFilled(): Promise<Answer<MerchantRecord>> {
  const answer = await readMerchant()
  if (!answer.ok) return answer
  const { value } = answer
  return isFilled(value) ? { ...answer, value } : { ...answer, ok: false, msg: '' }
}
