/** A deployment's settings, from its file in `deployments/`. Fixed at build time. */
export interface Deployment {
  /** Selects the ids of the machine models, and a few other details that differ between operator platforms. */
  developmentMode: 1 | 2 | 3 | 4 | 5
  /** Origin of the operator platform's server. Empty: the origin that serves the app. */
  baseUrl: string
  /** Prefix for relative picture paths. Empty: `baseUrl`. */
  imgUrl: string
  /** Origin of the server with the bills of one region. Empty: `baseUrl`. */
  taiwanUrl: string
  /** Origin of that region's test server, used unless the app comes from the host of `taiwanUrl`. Empty: none. */
  taiwanTestUrl: string
  /** 16 lowercase letters, from which the app and the server derive the session cipher's key. */
  sessionPassPhrase: string
  /** Six characters that the app sends at sign-in, in place of the id of a messaging account. */
  agentOpenid: string
  /** Eight digits that unlock the lane templates. */
  templateAccessCode: string
  /** Six digits for machines without a restocking password. */
  defaultReplenishPassword: string
  /** The customers' mini-programs: for weighing cabinets, for children's cars, and for the shop. */
  unionAppID: [string, string, string]
  /** The operators' own mini-program. */
  mainAppID: string
  /** URL of map tiles with {x}, {y} and {z}, or a path on the app's host. Empty: users select places without a map. */
  mapTiles: string
  /** The file with the payment company's agreement, relative to the settings file. */
  paymentAgreement: string
}

/** The payment company's agreement. The app shows it untranslated. */
export interface Agreement {
  title: string
  /** The three paragraphs of the preamble. */
  tips_1: string
  tips_2: string
  tips_3: string
  list: { title: string; txt_list: Clause[] }[]
}
interface Clause {
  /** The clause's number. */
  txt_title: string
  txt?: string
  /** Highlighted, before and after `txt`. */
  tips_1?: string
  tips_2?: string
}

/** Settings that every deployment must choose. The example's keys are public, and its map isn't real. */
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

/** Returns the errors that prevent a build with these settings, each as a sentence. */
export function settingFaults(settings: Partial<Deployment>, example: Deployment): string[] {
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

/** Returns the errors of the agreement's file, each as a sentence. */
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

/** The server with the regional bills, for an app from this host. */
export const regionalServer = ({ taiwanUrl, taiwanTestUrl }: Deployment, host?: string): string =>
  (taiwanUrl !== `https://${host}` && taiwanTestUrl) || taiwanUrl
