// The notification settings. The server stores these fields, in this order.
import { isNothing, textOf } from '@/api/oddReplies'
import { parsed } from '@/api/request'
import { isRecord } from '@/domain/records'
import type { TextKey } from '@/language'
import { preferTheirs, inParts, type Merge } from '@/shared/page/merges'

export interface Person {
  name: string
  phone: string
  email: string
}
/** `set`: notifications are on. `mess`: by SMS. `mail`: by e-mail. */
interface Ways {
  set: boolean
  mess: boolean
  mail: boolean
}
interface Staff extends Ways {
  detail: Person[]
}
/** `wx`: by the messaging platform's official account. `staff`: up to three people besides the operator. */
export interface Notified extends Ways {
  wx: boolean
  staff?: Staff
}
export type Kind = 'money' | 'goods' | 'bad' | 'system'
export type Notifications = Record<Kind, Notified>

export const notificationKinds: readonly { kind: Kind; title: TextKey }[] = [
  { kind: 'money', title: 'pages.message.revenueMsg' },
  { kind: 'goods', title: 'pages.message.outOfStockMsg' },
  { kind: 'bad', title: 'pages.message.abnormalMsg' },
  { kind: 'system', title: 'pages.message.systemMsg' },
]

const off: Ways = { set: false, mess: false, mail: false }
const nobody: Person = { name: '', phone: '', email: '' }
const operator: Notified = { ...off, wx: false }
const withStaff: Notified = { ...operator, staff: { ...off, detail: [nobody, nobody, nobody] } }
export const noNotifications: Notifications = { money: operator, goods: withStaff, bad: withStaff, system: withStaff }

/** The stored settings, which may arrive as text. Empty if there are none, undefined if they are unreadable. */
export function parseStored(stored: unknown): Record<string, unknown> | undefined {
  const kept = typeof stored === 'string' ? parsed(stored) : stored
  if (isNothing(kept) || kept === 0) return {}
  return isRecord(kept) ? kept : undefined
}

/** Fills in the stored values. Settings without one stay as they are. */
export function withStored<T>(settings: T, stored: unknown): T {
  if (stored === undefined || stored === null) return settings
  if (typeof settings === 'boolean') return (Number(stored) === 1) as T
  if (typeof settings === 'string') return textOf(stored) as T
  const within = stored as Record<string, unknown>
  if (Array.isArray(settings)) return settings.map((one, at) => withStored<unknown>(one, within[at])) as T
  if (!isRecord(settings)) return settings
  return Object.fromEntries(Object.entries(settings).map(([name, one]) => [name, withStored(one, within[name])])) as T
}
export const isNobody = ({ name, phone, email }: Person): boolean => !name && !phone && !email
/** Whether a person was replaced, added or removed. A correction keeps his name or his number. */
const isAnother = (one: Person, than: Person) =>
  isNobody(one) !== isNobody(than) || (one.name !== than.name && one.phone !== than.phone)
const isSame = (one: Person, other: Person) => one.name === other.name && one.phone === other.phone
/** Merges one person. If a colleague has replaced or removed him, the user's corrections are dropped. */
const mergedPerson: Merge<Person> = (mine, base, theirs, onConflict) => {
  const isTaken = isAnother(theirs, base)
  if (isAnother(mine, base) && (!isTaken || isNobody(theirs))) return mine
  return (isTaken && !isSame(mine, theirs) ? preferTheirs : inParts<Person>())(mine, base, theirs, onConflict)
}
/** If a colleague has taken the position of a person whom the user has added, that person moves to a free one. */
const mergedPeople: Merge<Person[]> = (mine, base, theirs, onConflict) => {
  const moving: Person[] = []
  const people = mine.map((person, at) =>
    mergedPerson(person, base[at]!, theirs[at]!, () => {
      if (!isAnother(person, base[at]!)) onConflict()
      else if (!isNobody(person)) moving.push(person)
    }),
  )
  for (const person of moving) {
    const isKnown = Boolean(person.name || person.phone) // otherwise he would equal an empty position
    if (isKnown && people.some(one => isSame(one, person))) continue // the colleague has added him, too
    const free = people.findIndex(isNobody)
    if (free < 0) onConflict()
    else people[free] = person
  }
  return people
}
const mergedStaff = inParts<Staff>({ detail: mergedPeople })
/** Merges each switch and each person separately. */
export const mergedNotified: Merge<Notified> = inParts<Notified>({
  staff: (mine, base, theirs, onConflict) => mine && base && theirs && mergedStaff(mine, base, theirs, onConflict),
})

/** The settings as JSON, with 1 for on and 0 for off. */
export const storedText = (settings: Notifications): string =>
  JSON.stringify(settings, (_, value: unknown) => (typeof value === 'boolean' ? Number(value) : value))

export const personKey = (kind: Kind, at: number): string => `${kind}-${at}`

const needed = [
  ['name', 'pages.message.setNameTip'],
  ['phone', 'pages.message.setPhoneTip'],
  ['email', 'pages.message.setEmailTip'],
] as const

/** The first missing field of the people whose fields are open. Numbers and addresses are needed only if they are used. */
export function findMissing(settings: Notifications, isOpen: (person: string) => boolean) {
  for (const { kind } of notificationKinds) {
    const { set, staff } = settings[kind]
    if (!set || !staff?.set) continue
    const used = { name: true, phone: staff.mess, email: staff.mail }
    for (const [at, person] of staff.detail.entries()) {
      const missing = isOpen(personKey(kind, at)) && needed.find(([field]) => used[field] && !person[field])
      if (missing) return { number: at + 1, text: missing[1], at: `${personKey(kind, at)}-${missing[0]}` }
    }
  }
  return undefined
}
