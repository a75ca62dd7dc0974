import { textOf } from '@/api/oddReplies'
import type { TextKey } from '@/language'

/** A value that a payment provider gave the operator, and that the platform needs. */
export interface Credential extends Form {
  /** Its name in the platform's record. */
  key: string
  title: TextKey
  prompt: TextKey
  /** The message if it is invalid. */
  fault: TextKey
  /** Only its end shows once it is stored. */
  secret?: true
}
interface Form {
  is: RegExp
  keyboard: 'numeric' | 'text'
  /** Keeps blanks, or also line breaks. By default both are removed. */
  keeps?: 'blanks' | 'lines'
}
interface Provider {
  /** A note on what the provider requires. */
  notice?: TextKey
  /** In the order of the page. */
  credentials: readonly Credential[]
  /** The stored order, if it differs. */
  stored?: string[]
}

const name: Form = { is: /\S/, keyboard: 'text', keeps: 'blanks' }
const long: Form = { is: /\S/, keyboard: 'text', keeps: 'lines' }
const code: Form = { is: /^[A-Za-z\d]+$/, keyboard: 'text' }
const digits = (many = '+'): Form => ({ is: new RegExp(`^\\d${many}$`), keyboard: 'numeric' })

/** Titles that have a prompt. */
type Title = { [Key in TextKey]: `${Key}Tip` extends TextKey ? Key : never }[TextKey]
const row = (key: string, title: Title, form: Form, more: Partial<Credential> = {}): Credential => ({
  key,
  title,
  prompt: `${title}Tip`,
  fault: `${title}Tip`,
  ...form,
  ...more,
})

/** The providers' codes, one per payment region: Shanghai, Macao, Taiwan, Thailand and Malaysia. */
export type ProviderCode = 'sh' | 'mo' | 'tw' | 'tl' | 'MYR'
/** Providers at which the operator must already have an account. Here he only enters its credentials. */
export const providers: Record<ProviderCode, Provider> = {
  sh: {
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

/** Limits the stars of a long key. */
const mostStars = 28
/** A stored credential for display. Digits may arrive as a number. */
export function maskedCredential({ secret }: Credential, kept?: unknown): string {
  const value = textOf(kept)
  if (!secret) return value
  const end = value.length > 4 ? value.slice(-4) : ''
  return '*'.repeat(Math.min(value.length - end.length, mostStars)) + end
}
