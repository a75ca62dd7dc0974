import { computed, shallowReactive } from 'vue'
import { asIs, labelled, phrase, t } from '@/language'
import { phone } from '@/platform/phone'
import { fileFault, pickPictures, pickVideo } from '@/platform/pickFile'
import { accountKey } from '@/session/agent'
import { useSave } from '@/shared/page/useSave'
import { keepUnstored, lostFrom, onTheWayTo, setOut } from '@/shared/unstored'
import { ask } from '@/ui/overlay/dialog'
import { uploadMaterials, type Batch } from './uploadMaterials'

const limits = { video: 52_428_800, picture: 10_485_760 }

/** What is on its way or could not be brought in, and how much of it has left, from 0 to 1. */
interface Upload extends Batch {
  sent: number
}
const unstoredOf = keepUnstored<Upload>()
/** One batch at a time. */
const library = 'library'

/** What speaks against a chosen file, in words. */
function refusalOf(file: File, video: boolean): string | undefined {
  const fault = fileFault(file, video ? 'video' : 'image')
  if (fault) return t(`own.pickedFile.${fault}`)
  if (file.size <= limits[video ? 'video' : 'picture']) return undefined
  return video ? t('own.material.videoLimit', ['50M']) : phrase('tips.uploadImgTip2', asIs('10M'))
}

/** Brings pictures or a video into the library; `changed` hears when it may hold more. */
export function useMaterialUpload({ isEmpty, changed }: { isEmpty: () => boolean; changed: () => void }) {
  const { save } = useSave({ about: ['new materials'], may: ['videoUpload', 'imageUpload'], changed })
  const batches = unstoredOf()

  function begin(batch: Batch) {
    const upload = shallowReactive<Upload>({ ...batch, sent: 0 })
    return { upload, ...setOut(batches, library, upload) }
  }
  /** Sends a batch; what doesn't come in is kept. */
  async function send(batch: Batch) {
    const { files, paths } = batch
    const { upload, arrived, lost } = begin(batch)
    const wasEmpty = isEmpty()
    const { value: came = [] } = await save({
      send: () => uploadMaterials(batch, { wasEmpty, onSent: share => (upload.sent = share) }),
      done: ({ length }) => ({ text: phrase('tips.uploadSuccess', asIs(`${length}/${files.length}`)), duration: 2000 }),
      refused: msg => ({ text: msg || t('tips.operateError'), duration: 4000 }),
    })
    came.forEach(file => paths.delete(file))
    const rest = files.filter(file => !came.includes(file))
    if (rest.length) lost({ ...upload, files: rest })
    else arrived()
  }

  /** Sends those of the picked files that fit, and names the others. `pick` tells when the user has chosen something. */
  async function bring(
    video: boolean,
    pick: (onChosen: () => void, onUnfit: (file: File) => void) => Promise<readonly File[]>,
  ) {
    const account = accountKey()
    const batch = { video, files: [], paths: new Map<File, string>() }
    const refused: string[] = []
    const refuse = ({ name }: File, why: string) => refused.push(labelled(asIs(name), why))
    const picked = await pick(
      () => void begin(batch),
      file => refuse(file, t('own.pickedFile.unfit')),
    ).catch(() => {
      refused.push(t('own.pickedFile.unfit'))
      return []
    })
    if (accountKey() !== account) return
    const files = picked.filter(file => {
      const why = refusalOf(file, video)
      if (why) refuse(file, why)
      return !why
    })
    if (refused.length) {
      const words = { title: t('own.pictureSlot.lost'), content: refused.join('\n\n'), showCancel: false }
      void ask(words, { stays: true })
    }
    if (files.length) await send({ ...batch, files })
    else batches.delete(library)
  }

  return {
    /** Missing while nothing is on its way. */
    underWay: computed(() => onTheWayTo(batches, library)),
    /** How many files could not be brought in, and can be sent again or given up. */
    lacking: computed(() => lostFrom(batches, library)?.files.length ?? 0),
    bringAgain: () => send(lostFrom(batches, library)!),
    giveUp: () => void batches.delete(library),
    bringPictures: (from: 'camera' | 'album') =>
      bring(false, (onChosen, onUnfit) =>
        (phone.pickPictures ?? pickPictures)({ from, most: limits.picture, onChosen, onUnfit }),
      ),
    bringVideo: () =>
      bring(true, async onChosen => {
        const video = await (phone.pickVideo ?? pickVideo)()
        if (video) onChosen()
        return video ? [video] : []
      }),
  }
}
export type MaterialUpload = ReturnType<typeof useMaterialUpload>
