import { computed, toRaw, type ComputedRef } from 'vue'
import { uploads } from '@/api/uploads'
import { identifyMessage, type RecognisedText } from '@/api/merchant'
import { imgUrl } from '@/deployment'
import { deepClone } from '@/domain/records'
import { t } from '@/language'
import { useIsOpen, useOnTop } from '@/navigation/pageStack'
import { usePending } from '@/ui/pending'
import { ask } from '@/ui/overlay/dialog'
import { notifierFor, type Notifier } from '../page/outcome'
import { lostUpload, uploadInFlight, trackUpload, useLossNotice, type UnstoredIn } from '../unstored'

/** The papers that the server can read, with its codes. */
const kinds = {
  identityFront: { req_type: 1, idcard_type: 0 },
  identityBack: { req_type: 1, idcard_type: 1 },
  bankCard: { req_type: 2, idcard_type: 0 },
  licence: { req_type: 3, idcard_type: 0 },
}
/** The largest picture that the server reads, in bytes. */
const mostRead = 500_000

/** Completes the names of two banks, which their cards shorten. */
export const fullBankName = (read: string): string => (['工商银行', '农业银行'].includes(read) ? `中国${read}` : read)

interface Paper<Fields> {
  /** The kind of paper, if the server is to read its text. */
  kind?: keyof typeof kinds | undefined
  stored?: () => void
  /** Converts the text that the server has read to fields of the form. */
  fill?: (read: RecognisedText) => Partial<Fields>
  /** Called when the fields are filled. False suppresses the notice that asks the user to check them. */
  filled?: () => boolean | void
  /** The text of that notice's button. */
  confirmText?: () => string
}
/** The props of a `PaperRow`. */
export interface PaperPicture {
  picture: string
  upload: (file: File, title: string) => Promise<{ ok: boolean; msg?: string }>
  unsent: File | undefined
  giveUp: () => void
  limit?: { size: number; text: string }
  isReading: boolean
}

/** The form that holds the pictures: a `useDraft`. */
export interface PaperForm<Fields> {
  values: Fields
  isTouched: (name: keyof Fields) => boolean
  papers: UnstoredIn<File>
}

/**
 * Uploads the photographed papers of a form. The text that the server reads from a picture fills other fields, except those that
 * the user has changed meanwhile.
 */
export function usePapers<Fields extends object>({ values, isTouched, papers }: PaperForm<Fields>) {
  const isOpen = useIsOpen()
  const isOnTop = useOnTop()
  const sayLost = useLossNotice()
  const isWaiting = computed(() => [...papers.values()].some(({ isLost }) => !isLost))
  usePending(() => isWaiting.value)
  const fields = values as Record<string, unknown>

  async function read(
    field: string,
    path: string,
    before: Fields,
    paper: Paper<Fields>,
    isWanted: () => boolean,
    { say }: Notifier,
  ) {
    const answer = await identifyMessage({ ...kinds[paper.kind!], img: path })
    if (!isWanted() || fields[field] !== path) return
    if (!answer.ok)
      return say({ text: t(answer.lost ? 'own.papers.notRead' : 'pages.personal.imgOrcFailTip'), duration: 4000 })
    const found = paper.fill?.(answer.value) ?? {}
    // A difference alone isn't enough: a reload changes values, too.
    const isTyped = (name: keyof Fields) =>
      isTouched(name) && JSON.stringify(values[name]) !== JSON.stringify(before[name])
    for (const [name, value] of Object.entries(found)) if (!isTyped(name as keyof Fields)) fields[name] = value
    if (paper.filled?.() !== false && isOpen())
      void ask({
        content: t('pages.personal.imgOrcSuccessTip'),
        showCancel: false,
        ...(paper.confirmText && { confirmText: paper.confirmText() }),
      })
  }

  function take(field: string, paper: Paper<Fields>) {
    return async (file: File, title: string) => {
      const photo = trackUpload(papers, field, file)
      const before = deepClone(toRaw(values))
      const answer = await uploads(file, { image: file.name, type: 1 })
      if (!photo.isWanted()) return { ok: true } // replaced or removed meanwhile
      if (!answer.ok) {
        photo.lost()
        sayLost(title, answer.msg)
        return answer
      }
      fields[field] = answer.value
      paper.stored?.()
      if (paper.kind)
        void read(field, answer.value, before, paper, photo.isWanted, notifierFor(isOnTop, title)).finally(
          photo.arrived,
        )
      else photo.arrived()
      return answer
    }
  }

  return {
    /** A picture is being stored or read. Don't send the form meanwhile: a new card would go with the old number. */
    isWaiting,
    /** The picture in a field, for `PaperRow`. */
    paper(field: keyof Fields & string, paper: Paper<Fields> = {}): ComputedRef<PaperPicture> {
      const upload = take(field, paper)
      return computed(() => {
        const path = fields[field] as string
        return {
          picture: path && imgUrl + path,
          upload,
          unsent: lostUpload(papers, field),
          giveUp: () => void papers.delete(field),
          isReading: Boolean(uploadInFlight(papers, field)),
          ...(paper.kind && { limit: { size: mostRead, text: t('pages.personal.imgOrcFailTip') } }),
        }
      })
    },
    /** Removes a picture, even one that is in flight or lost. */
    empty(field: keyof Fields & string) {
      fields[field] = ''
      papers.delete(field)
    },
  }
}
