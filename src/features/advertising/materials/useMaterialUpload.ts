import { computed, reactive, shallowReactive } from 'vue'
import { asIs, phrase, t } from '@/language'
import { phone } from '@/platform/phone'
import { fileFault, pickPictures, pickVideo } from '@/platform/pickFile'
import { accountKey } from '@/session/agent'
import { onSessionEnd } from '@/session/endSession'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import { uploadMaterials, type Batch } from './uploadMaterials'

const limits = { video: 52_428_800, picture: 10_485_760 }

/** How much of its files has left, from 0 to 1. */
interface Upload {
  video: boolean
  sent: number
}
/** What is on its way, by account: it goes on when the page is left. */
const uploads = shallowReactive(new Map<string, Upload>())
/** What was chosen and is not in the library, by account: it can be sent again. */
const lacking = shallowReactive(new Map<string, Batch>())
onSessionEnd(() => lacking.clear())

/** What speaks against chosen files, in words. */
function refusalOf(files: readonly File[], video: boolean): string | undefined {
  const fault = fileFault(files, video ? 'video' : 'image')
  if (fault) return t(`own.pickedFile.${fault}`)
  if (files.every(({ size }) => size <= limits[video ? 'video' : 'picture'])) return undefined
  return video ? t('own.material.videoLimit', ['50M']) : phrase('tips.uploadImgTip2', asIs('10M'))
}

/** Brings pictures or a video into the library, one batch at a time; `changed` hears when it may hold more. */
export function useMaterialUpload({ isEmpty, changed }: { isEmpty: () => boolean; changed: () => void }) {
  const { save } = useSave({ about: ['new materials'], may: ['videoUpload', 'imageUpload'], changed })

  /** Sends a batch; what doesn't come in is kept. */
  async function send(batch: Batch, onSent: (share: number) => void) {
    const account = accountKey()
    const { files, paths } = batch
    const wasEmpty = isEmpty()
    const { value: came = [] } = await save({
      send: () => uploadMaterials(batch, { wasEmpty, onSent }),
      done: ({ length }) => ({ text: phrase('tips.uploadSuccess', asIs(`${length}/${files.length}`)), duration: 2000 }),
      refused: msg => ({ text: msg || t('tips.operateError'), duration: 4000 }),
    })
    if (accountKey() !== account) return
    came.forEach(file => paths.delete(file))
    const rest = files.filter(file => !came.includes(file))
    if (rest.length) lacking.set(account, { ...batch, files: rest })
    else lacking.delete(account)
  }

  /** `pick` tells when the user has chosen something. */
  async function bring(
    video: boolean,
    pick: (begin: () => void) => Promise<readonly File[]>,
    paths: Batch['paths'] = new Map(),
  ) {
    const account = accountKey()
    const upload = reactive<Upload>({ video, sent: 0 })
    try {
      const files = await pick(() => uploads.set(account, upload)).catch(() => undefined)
      if (!files) return toast(t('own.pickedFile.unfit'), { duration: 2000 })
      if (!files.length) return
      const refusal = refusalOf(files, video)
      if (refusal) return toast(refusal, { duration: 2000 })
      await send({ video, files, paths }, share => (upload.sent = share))
    } finally {
      if (uploads.get(account) === upload) uploads.delete(account)
    }
  }

  return {
    /** Missing while nothing is on its way. */
    underWay: computed(() => uploads.get(accountKey())),
    /** How many files could not be brought in, and can be sent again or given up. */
    lacking: computed(() => lacking.get(accountKey())?.files.length ?? 0),
    bringAgain() {
      const { video, files, paths } = lacking.get(accountKey())!
      return bring(video, async begin => (begin(), files), paths)
    },
    giveUp: () => void lacking.delete(accountKey()),
    bringPictures: (from: 'camera' | 'album') =>
      bring(false, onChosen => (phone.pickPictures ?? pickPictures)({ from, most: limits.picture, onChosen })),
    bringVideo: () =>
      bring(true, async begin => {
        const video = await (phone.pickVideo ?? pickVideo)()
        if (video) begin()
        return video ? [video] : []
      }),
  }
}
export type MaterialUpload = ReturnType<typeof useMaterialUpload>
