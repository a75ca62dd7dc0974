import { textOf } from '@/api/oddReplies'
import type { TextKey } from '@/language'

/** One of the things that a payment provider gave the operator, who hands them on to the platform. */
export interface Credential extends Form {
  /** Its name in the record that the platform keeps. */
  key: string
  title: TextKey
  prompt: TextKey
  /** What is said where it hasn't the right form. */
  fault: TextKey
  /** Once it is kept, only its end shows. */
  secret?: true
}
interface Form {
  is: RegExp
  keyboard: 'numeric' | 'text'
  /** What belongs to it; the blanks of a copied number don't. */
  keeps?: 'blanks' | 'lines'
}
interface Provider {
  /** What the operator needs there beforehand. */
  notice?: TextKey
  /** In the order in which they are entered, checked and shown. */
  credentials: readonly Credential[]
  /** The order in which they are stored, where it is another one. */
  stored?: string[]
}

const name: Form = { is: /\S/, keyboard: 'text', keeps: 'blanks' }
const long: Form = { is: /\S/, keyboard: 'text', keeps: 'lines' }
const code: Form = { is: /^[A-Za-z\d]+$/, keyboard: 'text' }
const digits = (many = '+'): Form => ({ is: new RegExp(`^\\d${many}$`), keyboard: 'numeric' })

/** Texts that have a prompt beside them. */
type Title = { [Key in TextKey]: `${Key}Tip` extends TextKey ? Key : never }[TextKey]
const row = (key: string, title: Title, form: Form, more: Partial<Credential> = {}): Credential => ({
  key,
  title,
  prompt: `${title}Tip`,
  fault: `${title}Tip`,
  ...form,
  ...more,
})

/** The payment region in an operator's profile. */
export type ProviderCode = 'sh' | 'mo' | 'tw' | 'tl' | 'MYR'
/** The providers at which he has an account already. */
export const providers: Record<ProviderCode, Provider> = {
  sh: {
    notice: 'pages.personal.merchantSHInfoTip',
    credentials: [
      row('appId', 'pages.personal.appID', name),
      row('appKey', 'pages.personal.appKey', code, { secret: true }),
      row('mid', 'pages.personal.merchantNum', code),
      row('tid', 'pages.personal.terminalNum', code),
      row('msgSrc', 'pages.personal.systemID', name),
      row('msgSrcId', 'pages.personal.systemNum', code),
    ],
  },
  mo: {
    notice: 'pages.personal.openTip',
    credentials: [
      row('merchant', 'pages.personal.merchantName', name),
      row('store', 'pages.personal.shopNum', name),
      row('merchantid', 'pages.personal.merchantNum', digits('{15}'), { fault: 'pages.personal.merchantNumTip1' }),
      row('trmno', 'pages.personal.terminalNum', digits('{8}'), { fault: 'pages.personal.terminalNumTip1' }),
      row('key', 'pages.personal.secretKey', code, { fault: 'pages.personal.secretKeyTip1', secret: true }),
    ],
    stored: ['merchantid', 'trmno', 'key', 'store', 'merchant'],
  },
  tw: {
    notice: 'pages.personal.merchantSHInfoTip',
    credentials: [
      row('merchantid', 'pages.personal.merchantName', name),
      row('trmno', 'pages.personal.channelID', digits(), { fault: 'pages.personal.channelIDTip1' }),
      row('key', 'pages.personal.channelSecretKey', code, {
        fault: 'pages.personal.channelSecretKeyTip1',
        secret: true,
      }),
    ],
  },
  tl: { credentials: [row('token', 'pages.personal.token', long, { secret: true })] },
  MYR: {
    credentials: [
      row('client_id', 'pages.personal.clientID', name),
      row('client_secret', 'pages.personal.clientSecret', name, { secret: true }),
      row('private_key', 'pages.personal.privateKey', long, { secret: true }),
      row('public_key', 'pages.personal.publicKey', long),
      row('store_id', 'pages.personal.storeID', name),
    ],
  },
}

/** More stars than fill a line tell nothing of a long key. */
const mostStars = 28
/** A credential as it is shown once it is kept; one of digits may come as a number. */
export function shown({ secret }: Credential, kept?: unknown): string {
  const value = textOf(kept)
  if (!secret) return value
  const end = value.length > 4 ? value.slice(-4) : ''
  return '*'.repeat(Math.min(value.length - end.length, mostStars)) + end
}
