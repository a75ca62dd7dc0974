/** One deployment's settings, as its file in `deployments/` holds them. Fixed when the app is built. */
export interface Deployment {
  /** 1 to 5: decides the device tables and a few differences between the operator platforms. */
  developmentMode: 1 | 2 | 3 | 4 | 5
  /** Origin of the operator platform's server; empty: the origin that serves the app. */
  baseUrl: string
  /** Where relative picture paths lie; empty: on `baseUrl`. */
  imgUrl: string
  /** Origin of the second server, which holds the bills of one region; empty: `baseUrl`. */
  taiwanUrl: string
  /** Its test server, which holds unless the app itself comes from the host of `taiwanUrl`; empty: there is none. */
  taiwanTestUrl: string
  /** 16 lowercase letters shared with the server; the session cipher's key comes from them. */
  sessionPassPhrase: string
  /** Stands in the sign-in payload where a messaging account's id would stand. */
  agentOpenid: string
  /** Eight digits that open the lane templates. */
  templateAccessCode: string
  /** Six digits given to a machine without a replenishment password. */
  defaultReplenishPassword: string
  /** The consumer mini-programs: weighing cabinets, children's cars, and the shop. */
  unionAppID: [string, string, string]
  /** The operators' own mini-program. */
  mainAppID: string
  /** Address of map tiles with {x}, {y} and {z}, or their path on the app's own host; empty: places are chosen without a map. */
  mapTiles: string
  /** The file with the wording of the payment-service agreement, beside this one: the payment company's own text. */
  paymentAgreement: string
}

/** That wording. It is shown as it stands, in whatever language the app is. */
export interface Agreement {
  title: string
  /** The preamble. */
  tips_1: string
  tips_2: string
  tips_3: string
  list: { title: string; txt_list: Clause[] }[]
}
interface Clause {
  /** Its number. */
  txt_title: string
  txt?: string
  /** Stand out before the text, and behind it. */
  tips_1?: string
  tips_2?: string
}

/** What every deployment has to choose for itself: everybody knows the example's keys, and its map is of no real place. */
const ownSettings = [
  'sessionPassPhrase',
  'agentOpenid',
  'templateAccessCode',
  'defaultReplenishPassword',
  'unionAppID',
  'mainAppID',
  'mapTiles',
] as const satisfies readonly (keyof Deployment)[]

const origin = { is: /^(https:\/\/[\w.:-]+)?$/, says: 'an https origin without a path' }
const forms: Partial<Record<keyof Deployment, { is: RegExp; says: string }>> = {
  sessionPassPhrase: { is: /^[a-z]{16}$/, says: '16 lowercase letters' },
  agentOpenid: { is: /^.{6}$/, says: 'six characters' },
  templateAccessCode: { is: /^\d{8}$/, says: 'eight digits' },
  defaultReplenishPassword: { is: /^\d{6}$/, says: 'six digits' },
  baseUrl: origin,
  imgUrl: { is: /^(https:\/\/[\w.:-]+(\/[^?#\s]*[^?#\s/])?)?$/, says: 'an https address without a "/" at its end' },
  taiwanUrl: origin,
  taiwanTestUrl: origin,
  unionAppID: { is: /^[^,]*,[^,]*,[^,]*$/, says: 'three texts in a list' },
  mapTiles: {
    is: /^((https:\/)?\/(?!\/)(?=.*{x})(?=.*{y}).*{z}.*)?$/,
    says: 'an https address, or a path that begins with "/", with {x}, {y} and {z}',
  },
  paymentAgreement: { is: /\.json$/, says: 'the name of a .json file' },
}

const kinds: Record<string, string> = { number: 'number', string: 'text', object: 'list' }

/** What keeps an app from being built for a platform with these settings, each in a sentence; empty when nothing does. */
export function faultsOf(settings: Partial<Deployment>, example: Deployment): string[] {
  const given = Object(settings) as Record<string, unknown> // a file may hold anything
  const known = example as unknown as Record<string, unknown>
  const names = Object.keys(known)
  const meant = (name: string) => names.find(one => one.toLowerCase() === name.toLowerCase())
  const faults = Object.keys(given)
    .filter(name => !names.includes(name))
    .map(name => `${name} is no setting${meant(name) ? `: ${meant(name)!} is` : ''}.`)
  for (const name of names)
    if (!(name in given)) faults.push(`${name} is missing.`)
    else if (typeof given[name] !== typeof known[name]) faults.push(`${name} has to be a ${kinds[typeof known[name]]}.`)
  if (faults.length) return faults
  if (![1, 2, 3, 4, 5].includes(settings.developmentMode!)) faults.push('developmentMode has to be 1 to 5.')
  for (const [name, { is, says }] of Object.entries(forms)) {
    const text = String(given[name] ?? '')
    if (!is.test(text) || (text.startsWith('https:') && !URL.canParse(text))) faults.push(`${name} has to be ${says}.`)
  }
  for (const name of ownSettings)
    if ([settings[name]].flat().some(value => [example[name]].flat().includes(value!)))
      faults.push(
        `${name} still has the example's value, which only the example can use: give this deployment its own.`,
      )
  return faults
}

const isText = (value: unknown) => typeof value === 'string' && value !== ''
const isClause = (clause: Partial<Clause> | null) =>
  isText(clause?.txt_title) && [clause?.txt, clause?.tips_1, clause?.tips_2].some(isText)
const isSection = (section: Partial<Agreement['list'][number]> | null) =>
  isText(section?.title) && Array.isArray(section?.txt_list) && section.txt_list.every(isClause)

/** The same for the agreement's wording. */
export function agreementFaults(wording: Partial<Agreement> | null, example: Agreement): string[] {
  const given = Object(wording) as Partial<Agreement> // a file may hold anything
  const list = Array.isArray(given.list) ? given.list : []
  const lacking = [
    ...(['title', 'tips_1', 'tips_2', 'tips_3'] as const).filter(name => !isText(given[name])),
    ...(list.length ? [] : ['a section in its list']),
    ...list.flatMap((section, at) => (isSection(section) ? [] : `a title or a clause's text in section ${at + 1}`)),
  ]
  if (lacking.length)
    return [
      `paymentAgreement names a file that lacks ${lacking.join(', ')}: agreement.json of the example shows its form.`,
    ]
  if (JSON.stringify(wording) === JSON.stringify(example))
    return ["paymentAgreement still names the example's wording: give this deployment the payment company's own."]
  return []
}

/** Which of the two regional servers an app from this host asks. */
export const regionalServer = ({ taiwanUrl, taiwanTestUrl }: Deployment, host?: string): string =>
  (taiwanUrl !== `https://${host}` && taiwanTestUrl) || taiwanUrl
