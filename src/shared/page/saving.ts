import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import type { TextKey } from '@/language'
import type { PageAddress } from '@/navigation/pages'
import type { Grant } from '@/session/menuTable'
import type { DialogWords } from '@/ui/overlay/dialog'
import type { SavedForm } from './useForm'

/** A message. Use a `dialog` if it is long or must not be missed. */
export type Words = string | { text: string; icon?: 'success' | 'error'; duration?: number } | { dialog: string }
/** `at`: the field at which the message also shows, until the error is fixed. Bind `faults[at]` of `useSave` to the field's row. */
export type Check = Words | { text: string; duration?: number; at: string }
export type Findings = readonly (Check | false | undefined)[]
type Question = string | DialogWords | undefined
export type Send<T> = () => Promise<Answer<T>>

/** How a change is checked and confirmed before it is sent. */
export interface Preflight {
  /**
   * Loads the current data for `checks` and `question`. Runs again if the user took long to confirm. If the data has changed, he is
   * asked again.
   */
  reload?: () => Promise<Answer<unknown>>
  /** The errors, in the order of the page. Only the first one shows. Runs before `reload`, and again after it. */
  checks?: () => Findings
  /** The name of the changed row, for messages. */
  called?: string | undefined
  /** The ids of the changed rows. Other rows can be changed in parallel. */
  rows?: readonly Id[]
  /** Asks for confirmation. Use a function if the text depends on the loaded data. */
  question?: Question | (() => Question)
  /** Deletes or stops something, so the confirm button is red. */
  danger?: boolean
  /**
   * The change moves money or goods: after the confirmation, `reload` always runs again. Leaving the page cancels a change that
   * hasn't been sent yet.
   */
  moves?: boolean
  /** Creates a record, or one for each of these ids or titles. After a lost reply it may exist, so another attempt asks first. */
  creates?: boolean | readonly (string | number)[] | (() => boolean)
  /** For pages that save each edit: waits for the change in flight instead of being ignored. */
  queued?: boolean
}

/** A change that a page passes to `useSave`. */
export interface Saving<T> extends Preflight {
  /** Shows the loading indicator. With "mask" or a text, it also blocks the page. Forms do both anyway, unless `queued`. */
  indicator?: boolean | 'mask' | { says: string }
  /** Several requests are sent in sequence, until one fails. A generator can build them from the reloaded data. */
  send: Send<T> | Iterable<Send<T>>
  /** The message on success. */
  done?: Words | ((value: T) => Words)
  /** The message if the server refuses. By default the server's own. */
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
  /** Identifies what is changed, if several page addresses lead to it. */
  record?: readonly (string | number)[] | undefined
  /** Names the changed record, such as a member or an order, in questions and messages. By default the machine or the page. */
  called?: (() => string | undefined) | undefined
  /** The message if a reload shows that a change without a reply wasn't stored. */
  notStored?: TextKey | undefined
  /** By default everybody may save. */
  may?: May | undefined
  /** Reloads what the page shows, after a change or when its outcome is unknown. */
  changed?: () => unknown
}
