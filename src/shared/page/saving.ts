import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import type { TextKey } from '@/language'
import type { PageAddress } from '@/navigation/pages'
import type { Grant } from '@/session/menuTable'
import type { DialogWords } from '@/ui/overlay/dialog'
import type { SavedForm } from './useForm'

/** A message. Use a `dialog` for what takes long to read or must not be missed. */
export type Words = string | { text: string; icon?: 'success' | 'error'; duration?: number } | { dialog: string }
/** With `at`, the message also shows at that field until the error is fixed: bind `faults[at]` of `useSave` to the field's row. */
export type Check = Words | { text: string; duration?: number; at: string }
export type Findings = readonly (Check | false | undefined)[]
type Question = string | DialogWords | undefined
export type Send<T> = () => Promise<Answer<T>>

/** How a change is checked and confirmed before it is sent. */
export interface Preflight {
  /**
   * Loads the current data, on which `checks` and `question` are based. If that fails, nothing is sent. If money moves or the
   * question was open for 10 s, it runs again after the user has confirmed. If the data has changed, he is asked again.
   */
  reload?: () => Promise<Answer<unknown>>
  /** The errors, in the order of the page. Only the first one shows. */
  checks?: () => Findings
  /** The changed row's name for messages, on a page with several rows. */
  called?: string | undefined
  /** The ids of the changed rows, on a page with several rows. Other rows can be changed in parallel. */
  rows?: readonly Id[]
  /** Asks for confirmation. Use a function if the text depends on the loaded data. */
  question?: Question | (() => Question)
  /** Deletes or stops something, so the question's confirm button is red. */
  danger?: boolean
  /**
   * The change moves money or goods. It is cancelled if the user leaves the page or signs in again before it is sent. A lost reply
   * shows in a dialog.
   */
  moves?: boolean
  /** Creates a record, or one for each of these ids or titles. After a lost reply it may exist, so another attempt asks first. */
  creates?: boolean | readonly (string | number)[] | (() => boolean)
  /** Waits for a change in flight instead of being ignored, and reloads without an indicator. For pages that save each edit. */
  queued?: boolean
}

/** A change that a page passes to `useSave`. */
export interface Saving<T> extends Preflight {
  /**
   * Shows the loading indicator. With "mask" or a text (`says`), it also blocks the page. Forms and changes with `backAfter` show
   * it anyway, unless they are `queued`.
   */
  indicator?: boolean | 'mask' | { says: string }
  /** Several requests are sent in sequence, until one fails. To build them from the reloaded data, pass a generator. */
  send: Send<T> | Iterable<Send<T>>
  /** The message on success. A function receives the result. */
  done?: Words | ((value: T) => Words)
  /** The message if the server refuses; by default the server's own. A function receives that, and returns undefined for none. */
  refused?: Words | ((msg: string) => Words | undefined)
  /** The message if no reply came. It must not suggest another attempt, since the change may have been made. */
  unknown?: string | ((answer: Answer<T>) => string)
  /** Closes the page so many ms after a success. */
  backAfter?: number
  /** Goes back to this page, if it is open, instead of the previous one. */
  backTo?: PageAddress
}

/** The outcome. `unknown`: no reply came, so the change may have been made. */
export type Saved<T> =
  { done: true; value: T; unknown?: undefined } | { done: false; value?: undefined; unknown?: true }

/** The rights of which any one allows saving, or a function that decides. */
export type May = Grant | readonly Grant[] | (() => boolean)

/** The options of `useSave`. */
export interface Saver {
  /** The form whose values are sent. */
  form?: SavedForm | undefined
  /** Identifies what is changed, if several addresses lead to it. */
  about?: readonly (string | number)[] | undefined
  /**
   * Names what is changed, in questions and messages: a lane with its goods, an order, a member. By default the machine or the
   * page.
   */
  called?: (() => string | undefined) | undefined
  /** The message if a reload shows that a change without a reply wasn't stored. By default it asks the user to confirm again. */
  notStored?: TextKey | undefined
  /** By default everybody may save. */
  may?: May | undefined
  /** Reloads what the page shows, after a change or when its outcome is unknown. */
  changed?: () => unknown
}
