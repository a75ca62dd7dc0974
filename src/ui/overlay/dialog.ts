import { shallowReactive, type VNode } from 'vue'
import { addOverlay } from '@/navigation/overlays'
import { markUnpromptedMessage } from './lastTap'

/** The texts of a dialog. The title and the buttons have defaults. */
export interface DialogWords {
  title?: string
  content: string
  /** Content below the text, such as a link. */
  below?: () => VNode
  showCancel?: boolean
  confirmText?: string
  cancelText?: string
  /** Confirming deletes or stops something. */
  danger?: boolean
  /** Closes after so many seconds, as if confirmed. Only for information. */
  seconds?: number
}

interface Question extends DialogWords {
  answer(confirmed: boolean): void
}

/** Open dialogs. The last one shows. */
export const questions = shallowReactive<Question[]>([])
/** Each opens a dialog that waits until no other is open. */
const later: (() => void)[] = []

/**
 * Opens a dialog. Resolves with whether the user has confirmed it; a step back or leaving the page answers no. With `stays`, the
 * dialog outlives the page. Such a dialog waits until no other is open, as does one without "Cancel".
 */
export function ask(words: DialogWords, { stays = false } = {}): Promise<boolean> {
  return new Promise(resolve => {
    const waits = stays || words.showCancel === false
    if (waits && questions.length) return later.push(() => resolve(ask(words, { stays })))
    if (stays) markUnpromptedMessage()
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

/** Shows information in a dialog without "Cancel". */
export const tell = (content: string): Promise<boolean> => ask({ content, showCancel: false })
