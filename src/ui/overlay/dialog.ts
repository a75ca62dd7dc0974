import { shallowReactive, type VNode } from 'vue'
import { addOverlay } from '@/navigation/overlays'
import { saysByItself } from './lastTap'

/** What a dialog says. Empty texts take the dialog's own. */
export interface DialogWords {
  title?: string
  content: string
  /** What stands below that and is no text, such as a link. */
  below?: () => VNode
  showCancel?: boolean
  confirmText?: string
  cancelText?: string
  /** Confirming deletes or stops something. */
  danger?: boolean
  /** It only tells something, and closes by itself after so many seconds. */
  seconds?: number
}

interface Question extends DialogWords {
  answer(confirmed: boolean): void
}

/** Dialogs that wait for an answer; the last one shows. */
export const questions = shallowReactive<Question[]>([])
/** What opens once nothing is asked any more. */
const later: (() => void)[] = []

/**
 * Asks in the app's one dialog and resolves with whether the user confirmed. A step back or leaving the page answers no;
 * a question that `stays` is the app's own and outlives the page below it. That, and what only tells something, waits until nothing
 * else is asked.
 */
export function ask(words: DialogWords, { stays = false } = {}): Promise<boolean> {
  return new Promise(resolve => {
    const waits = stays || words.showCancel === false
    if (waits && questions.length) return later.push(() => resolve(ask(words, { stays })))
    if (stays) saysByItself()
    const question: Question = {
      ...words,
      answer(confirmed) {
        end()
        questions.splice(questions.indexOf(question), 1)
        resolve(confirmed)
        if (!questions.length) later.shift()?.()
      },
    }
    const end = addOverlay(() => question.answer(false), stays)
    questions.push(question)
  })
}

/** Tells something that only needs to be read. */
export const tell = (content: string): Promise<boolean> => ask({ content, showCancel: false })
