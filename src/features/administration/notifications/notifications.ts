// The settings for notifications. They are stored with these fields, in this order.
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
/** `set`: notifications are on at all. `mess`: by SMS. `mail`: by e-mail. */
interface Ways {
  set: boolean
  mess: boolean
  mail: boolean
}
interface Staff extends Ways {
  detail: Person[]
}
/** `wx`: by the messaging platform's official account. `staff`: up to three further people. */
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

/** The settings on the server, which may be stored as text. Empty if there are none, undefined if they are unreadable. */
export function parseStored(stored: unknown): Record<string, unknown> | undefined {
  const kept = typeof stored === 'string' ? parsed(stored) : stored
  if (isNothing(kept)) return {}
  return isRecord(kept) ? kept : undefined
}

/** Returns the settings with the stored values. A setting without one stays as it is. */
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
/** Whether a person was replaced, added or removed. If only the name or only the number differs, he was corrected. */
const isAnother = (one: Person, than: Person) =>
  isNobody(one) !== isNobody(than) || (one.name !== than.name && one.phone !== than.phone)
const isSame = (one: Person, other: Person) => one.name === other.name && one.phone === other.phone
/** Merges the changes to one person. The user's corrections are dropped if a colleague has replaced or removed the person. */
const mergedPerson: Merge<Person> = (mine, base, theirs, onConflict) => {
  const isTaken = isAnother(theirs, base)
  if (isAnother(mine, base) && (!isTaken || isNobody(theirs))) return mine
  return (isTaken && !isSame(mine, theirs) ? preferTheirs : inParts<Person>())(mine, base, theirs, onConflict)
}
/** If the user and a colleague have each added a person at the same position, the user's person moves to a free one. */
const mergedPeople: Merge<Person[]> = (mine, base, theirs, onConflict) => {
  const moving: Person[] = []
  const people = mine.map((person, at) =>
    mergedPerson(person, base[at]!, theirs[at]!, () => {
      if (!isAnother(person, base[at]!)) onConflict()
      else if (!isNobody(person)) moving.push(person)
    }),
  )
  for (const person of moving) {
    const isKnown = Boolean(person.name || person.phone) // with neither, he would equal any empty position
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

/** The first missing field of a person whose fields are open, among the kinds that are on. */
export function findMissing(settings: Notifications, isOpen: (person: string) => boolean) {
  for (const { kind } of notificationKinds) {
    const { set, staff } = settings[kind]
    if (!set || !staff) continue
    for (const [at, person] of staff.detail.entries()) {
      const missing = isOpen(personKey(kind, at)) && needed.find(([field]) => !person[field])
      if (missing) return { kind, number: at + 1, text: missing[1], at: `${personKey(kind, at)}-${missing[0]}` }
    }
  }
  return undefined
}
