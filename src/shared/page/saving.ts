import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import type { TextKey } from '@/language'
import type { PageAddress } from '@/navigation/pages'
import type { Grant } from '@/session/menuTable'
import type { DialogWords } from '@/ui/overlay/dialog'
import type { SavedForm } from './useForm'

/** What takes long to read, or must not be missed, is said in a `dialog`. */
export type Words = string | { text: string; icon?: 'success' | 'error'; duration?: number } | { dialog: string }
/** `at` names the field that the words are about: they also show there, by `faults`, until the mistake is mended. */
export type Check = Words | { text: string; duration?: number; at: string }
export type Findings = readonly (Check | false | undefined)[]
type Question = string | DialogWords | undefined
export type Send<T> = () => Promise<Answer<T>>

/** What has to hold before a change goes out. */
export interface Grounds {
  /**
   * Reads what holds by now. Checks and question speak of that; when it can't be read, nothing is sent. What it gives is read once
   * more after the answer to a question, and asked about anew when it has changed.
   */
  renew?: () => Promise<Answer<unknown>>
  /** What keeps it from being sent, in the order of the page: the first text that applies is said. */
  checks?: () => Findings
  /** The row that it is about, by its name, where a page has several. */
  called?: string | undefined
  /** The ids of those that it changes, where a page has several: what is done with others goes on beside it. */
  rows?: readonly Id[]
  /** Is asked before it is sent, under the name of what it is about; a function, where it speaks of what was read. */
  question?: Question | (() => Question)
  /** It deletes or stops something. */
  danger?: boolean
  /**
   * Money or goods move. That no reply came is said in a dialog, which stays until it is tapped. Nothing goes out that was
   * confirmed before the user had to sign in again, or once he has closed the popup or left the page.
   */
  moves?: boolean
  /**
   * It makes something new, or something out of each of these. When no reply came, that may exist: another try with it is asked
   * about. A function says so when it goes out.
   */
  makes?: boolean | readonly (string | number)[] | (() => boolean)
  /** Waits for a change that is on its way, where others are ignored, and reads in silence: for pages that keep each step by itself. */
  inTurn?: boolean
}

/** A change, as a page hands it to `useSave`. */
export interface Saving<T> extends Grounds {
  /**
   * Shows the loading indicator, as a form and what goes `backAfter` do without it; "mask" lets nothing be touched meanwhile, and
   * neither does one that says what is done.
   */
  indicator?: boolean | 'mask' | { says: string }
  /** Several requests go out one after the other, until one fails. */
  send: Send<T> | readonly Send<T>[]
  /** Said on success; a function gets what came. */
  done?: Words | ((value: T) => Words)
  /** Said when the server refuses; without it the server's own words. A function gets those, and may show them itself. */
  refused?: Words | ((msg: string) => Words | undefined)
  /** Said when no reply came: it may have happened all the same, so nobody is told to try again. */
  unknown?: string | ((answer: Answer<T>) => string)
  /** Goes back so many milliseconds after a success. */
  backAfter?: number
  /** Goes back to this page, where it is open, and not only to the one before. */
  backTo?: PageAddress
}

/** What became of it; `unknown` says that no reply came, so the page has to read anew what holds. */
export type Saved<T> =
  { done: true; value: T; unknown?: undefined } | { done: false; value?: undefined; unknown?: true }

/** Who saves: whoever holds one of these rights or pages of the menu, or who passes the check. */
export type May = Grant | readonly Grant[] | (() => boolean)

/** Who changes what, and on what grounds. */
export interface Saver {
  /** Where the user has typed what goes out. */
  form?: SavedForm | undefined
  /** What is changed, where several addresses lead to it. */
  about?: readonly (string | number)[] | undefined
  /** The same in words, for who hears of it on another page: a lane with its goods, an order, a member. Else the machine or the page. */
  called?: (() => string | undefined) | undefined
  /** Said when the form's next reading lacks what went out without a reply: how it is sent again. Else the user confirms again. */
  notStored?: TextKey | undefined
  /** Everybody, when it is left out. */
  may?: May | undefined
  /** Runs when something was changed, or when no reply came and nobody knows: what the page shows is read anew. */
  changed?: () => unknown
}
