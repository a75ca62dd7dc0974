import { computed, toRaw, type ComputedRef } from 'vue'
import { uploads } from '@/api/uploads'
import { identifyMessage, type RecognisedText } from '@/api/merchant'
import { imgUrl } from '@/deployment'
import { deepClone } from '@/domain/records'
import { t } from '@/language'
import { useIsOpen, useOnTop } from '@/navigation/pageStack'
import { useOnTheWay } from '@/ui/onTheWay'
import { ask } from '@/ui/overlay/dialog'
import { notifierFor, type Notifier } from '../page/outcome'
import { lostFrom, onTheWayTo, setOut, useLossElsewhere, type UnstoredIn } from '../unstored'

/** What the server can read, by its codes. */
const kinds = {
  identityFront: { req_type: 1, idcard_type: 0 },
  identityBack: { req_type: 1, idcard_type: 1 },
  bankCard: { req_type: 2, idcard_type: 0 },
  licence: { req_type: 3, idcard_type: 0 },
}
/** Bytes up to which it reads a picture. */
const mostRead = 500_000

/** Bank cards name two banks in short. */
export const fullBankName = (read: string): string => (['工商银行', '农业银行'].includes(read) ? `中国${read}` : read)

interface Paper<Fields> {
  /** Has it read, too. */
  kind?: keyof typeof kinds | undefined
  /** Runs when the picture is stored. */
  stored?: () => void
  /** What the reading fills. */
  fill?: (read: RecognisedText) => Partial<Fields>
  /** Runs when that is filled in, and tells whether the user is to check it now. */
  filled?: () => boolean | void
  /** The button that closes that notice. */
  confirmText?: () => string
}
/** For `PaperRow`. */
export interface PaperPicture {
  picture: string
  upload: (file: File, title: string) => Promise<{ ok: boolean; msg?: string }>
  unsent: File | undefined
  giveUp: () => void
  limit?: { size: number; text: string }
  isReading: boolean
}

/** What pictures go into: a `useDraft`. */
export interface PaperForm<Fields> {
  values: Fields
  isTouched: (name: keyof Fields) => boolean
  papers: UnstoredIn<File>
}

/**
 * The pictures of a form's papers, each in the field that holds its path. What the server reads from one fills other fields,
 * except those that the user has changed after it was taken; of a picture that has been replaced or taken out meanwhile nothing is
 * filled.
 */
export function usePapers<Fields extends object>({ values, isTouched, papers }: PaperForm<Fields>) {
  const isOpen = useIsOpen()
  const isOnTop = useOnTop()
  const sayLost = useLossElsewhere()
  const isWaiting = computed(() => [...papers.values()].some(({ isLost }) => !isLost))
  useOnTheWay(() => isWaiting.value)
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
    // What differs and wasn't touched is of another paper: the form was read anew meanwhile.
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
      const photo = setOut(papers, field, file)
      const before = deepClone(toRaw(values))
      const answer = await uploads(file, { image: file.name, type: 1 })
      if (!photo.isWanted()) return { ok: true } // another one has come, or none is wanted: nobody misses it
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
    /** A picture is being stored or read: nothing is sent meanwhile, or a new card would go out with the old number. */
    isWaiting,
    /** The picture in a field, to be bound to `PaperRow`. */
    paper(field: keyof Fields & string, paper: Paper<Fields> = {}): ComputedRef<PaperPicture> {
      const upload = take(field, paper)
      return computed(() => {
        const path = fields[field] as string
        return {
          picture: path && imgUrl + path,
          upload,
          unsent: lostFrom(papers, field),
          giveUp: () => void papers.delete(field),
          isReading: Boolean(onTheWayTo(papers, field)),
          ...(paper.kind && { limit: { size: mostRead, text: t('pages.personal.imgOrcFailTip') } }),
        }
      })
    },
    /** Takes a picture out, also one that is still on its way or could not be stored. */
    empty(field: keyof Fields & string) {
      fields[field] = ''
      papers.delete(field)
    },
  }
}
