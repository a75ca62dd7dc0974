// Who hears of what, by which way. The fields are those of the stored settings, in their order.
import { textOf } from '@/api/oddReplies'
import { parsed } from '@/api/request'
import { isRecord } from '@/domain/records'
import type { TextKey } from '@/language'
import { preferTheirs, inParts, type Merge } from '@/shared/page/merges'

export interface Person {
  name: string
  phone: string
  email: string
}
/** Whether somebody hears of it at all, by SMS, by e-mail. */
interface Ways {
  set: boolean
  mess: boolean
  mail: boolean
}
interface Staff extends Ways {
  detail: Person[]
}
/** `wx`: by the messaging platform's official account. `staff`: three more people. */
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

/**
 * What the server keeps of the settings, also where it gives the text in which they were sent. Nothing may be there yet; undefined:
 * nobody can read it.
 */
export function keptOf(stored: unknown): Record<string, unknown> | undefined {
  const kept = typeof stored === 'string' ? parsed(stored) : stored
  const isNone = kept === undefined || kept === null || kept === '' || (Array.isArray(kept) && !kept.length)
  return isNone ? {} : isRecord(kept) ? kept : undefined
}

/** Stored settings in the form of those that are there; what is missing stays as it is. */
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
/** Whether a place has been given to somebody else, or emptied. Of the same person a name or a number may have been corrected. */
const isAnother = (one: Person, than: Person) =>
  isNobody(one) !== isNobody(than) || (one.name !== than.name && one.phone !== than.phone)
const isSame = (one: Person, other: Person) => one.name === other.name && one.phone === other.phone
/** Two may correct one person side by side. Who has taken a place over never gets what was meant for the one before. */
const mergedPerson: Merge<Person> = (mine, base, theirs, onConflict) => {
  const isTaken = isAnother(theirs, base)
  if (isAnother(mine, base) && (!isTaken || isNobody(theirs))) return mine
  return (isTaken && !isSame(mine, theirs) ? preferTheirs : inParts<Person>())(mine, base, theirs, onConflict)
}
/** Where both have entered somebody in one place, the colleague's person has it, and the user's own moves to a free one. */
const mergedPeople: Merge<Person[]> = (mine, base, theirs, onConflict) => {
  const moving: Person[] = []
  const people = mine.map((person, at) =>
    mergedPerson(person, base[at]!, theirs[at]!, () => {
      if (!isAnother(person, base[at]!)) onConflict()
      else if (!isNobody(person)) moving.push(person)
    }),
  )
  for (const person of moving) {
    const isKnown = Boolean(person.name || person.phone) // else two free places would be the same
    if (isKnown && people.some(one => isSame(one, person))) continue // the colleague has entered him elsewhere
    const free = people.findIndex(isNobody)
    if (free < 0) onConflict()
    else people[free] = person
  }
  return people
}
const mergedStaff = inParts<Staff>({ detail: mergedPeople })
/** What two users have made of one kind: each switch and each person by itself. */
export const mergedNotified: Merge<Notified> = inParts<Notified>({
  staff: (mine, base, theirs, onConflict) => mine && base && theirs && mergedStaff(mine, base, theirs, onConflict),
})

/** As it is stored: on is 1, off is 0. */
export const storedText = (settings: Notifications): string =>
  JSON.stringify(settings, (_, value: unknown) => (typeof value === 'boolean' ? Number(value) : value))

/** Names one of the further people. */
export const personKey = (kind: Kind, at: number): string => `${kind}-${at}`

const needed = [
  ['name', 'pages.message.setNameTip'],
  ['phone', 'pages.message.setPhoneTip'],
  ['email', 'pages.message.setEmailTip'],
] as const

/** The first thing that is missing of a person whose fields are open, where messages of that kind are told at all. */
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
