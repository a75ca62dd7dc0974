import { computed, ref, shallowReactive } from 'vue'
import { addOverlay } from '@/navigation/pageStack'
import { endToast } from './notice'

/** What a dialog asks. Empty texts take the dialog's own. */
export interface ModalData {
  open?: boolean
  title?: string
  content?: string
  showCancel?: boolean
  confirmTxt?: string
  cancelTxt?: string
}

/** A dialog's state as the properties of `JModal`. */
export function modalBase<Data extends ModalData>() {
  const modalData = ref<Data | ModalData>({})
  const modalConfig = computed(() => {
    const {
      open = false,
      showCancel = true,
      title = '',
      content = '',
      confirmTxt = '',
      cancelTxt = '',
    } = modalData.value
    return { open, showCancel, title, content, confirmTxt, cancelTxt }
  })
  return { modalData, modalConfig }
}

interface Question extends ModalData {
  answer(confirm: boolean): void
}

/** Dialogs that wait for an answer; the first one shows. */
export const questions = shallowReactive<Question[]>([])

/**
 * Asks in the app's one dialog and resolves with whether the user confirmed. A step back or leaving the page answers no;
 * a question that `stays` is the app's own and outlives the page below it.
 */
export function ask(data: Omit<ModalData, 'open'>, { stays = false } = {}): Promise<boolean> {
  endToast()
  return new Promise(resolve => {
    const question: Question = {
      ...data,
      open: true,
      answer(confirm) {
        end()
        questions.splice(questions.indexOf(question), 1)
        resolve(confirm)
      },
    }
    const end = addOverlay(() => question.answer(false), stays)
    questions.push(question)
  })
}

/** Tells something that only needs to be read. */
export const tell = (content: string): Promise<boolean> => ask({ content, showCancel: false })
