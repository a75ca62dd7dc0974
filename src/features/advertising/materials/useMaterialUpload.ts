import { computed, shallowReactive } from 'vue'
import { asIs, labelled, phrase, t } from '@/language'
import { phone } from '@/platform/phone'
import { fileFault, pickPictures, pickVideo } from '@/platform/pickFile'
import { accountKey } from '@/session/agent'
import { useSave } from '@/shared/page/useSave'
import { keepUnstored, lostUpload, uploadInFlight, trackUpload } from '@/shared/unstored'
import { ask } from '@/ui/overlay/dialog'
import { uploadMaterials, type Batch } from './uploadMaterials'

/** In bytes: 50 MB and 10 MB. */
const limits = { video: 52_428_800, picture: 10_485_760 }

/** An upload that is in progress or has failed. `sent` is the share, from 0 to 1. */
interface Upload extends Batch {
  sent: number
}
const unstoredOf = keepUnstored<Upload>()
/** The key in `batches`. There is only one upload at a time. */
const library = 'library'

/** The error of a chosen file. */
function refusalOf(file: File, video: boolean): string | undefined {
  const fault = fileFault(file, video ? 'video' : 'image')
  if (fault) return t(`own.pickedFile.${fault}`)
  if (file.size <= limits[video ? 'video' : 'picture']) return undefined
  return video ? t('own.material.videoLimit', ['50M']) : phrase('tips.uploadImgTip2', asIs('10M'))
}

/** Uploads materials. `changed` runs when the library may have grown. */
export function useMaterialUpload({ isEmpty, changed }: { isEmpty: () => boolean; changed: () => void }) {
  const { save } = useSave({ record: ['new materials'], may: ['videoUpload', 'imageUpload'], changed })
  const batches = unstoredOf()

  function begin(batch: Batch) {
    const upload = shallowReactive<Upload>({ ...batch, sent: 0 })
    return { upload, ...trackUpload(batches, library, upload) }
  }
  /** Uploads a batch, and keeps failed files for a retry. */
  async function send(batch: Batch) {
    const { files, paths } = batch
    const { upload, arrived, lost } = begin(batch)
    const wasEmpty = isEmpty()
    const { value: added = [] } = await save({
      send: () => uploadMaterials(batch, { wasEmpty, onSent: share => (upload.sent = share) }),
      done: ({ length }) => ({ text: phrase('tips.uploadSuccess', asIs(`${length}/${files.length}`)), duration: 2000 }),
      refused: msg => ({ text: msg || t('tips.operateError'), duration: 4000 }),
    })
    added.forEach(file => paths.delete(file))
    const rest = files.filter(file => !added.includes(file))
    if (rest.length) lost({ ...upload, files: rest })
    else arrived()
  }

  /**
   * Uploads files that the user picks, and names those that can't be uploaded. `pick` calls `onChosen` before it prepares the
   * files, and `onUnfit` for unreadable ones.
   */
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
    uploading: computed(() => uploadInFlight(batches, library)),
    failedCount: computed(() => lostUpload(batches, library)?.files.length ?? 0),
    retry: () => send(lostUpload(batches, library)!),
    discardFailed: () => void batches.delete(library),
    bringPictures: (from: 'camera' | 'album') =>
      bring(false, (onChosen, onUnfit) =>
        (phone.pickPictures ?? pickPictures)({ from, maxBytes: limits.picture, onChosen, onUnfit }),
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
