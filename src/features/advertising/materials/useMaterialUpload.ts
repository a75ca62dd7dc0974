import { computed, reactive, shallowReactive } from 'vue'
import { asIs, phrase, t } from '@/language'
import { phone } from '@/platform/phone'
import { fileFault, pickPictures, pickVideo } from '@/platform/pickFile'
import { accountKey } from '@/session/agent'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import { uploadMaterials } from './uploadMaterials'

const limits = { video: 52_428_800, picture: 10_485_760 }

/** How much of its files has left, from 0 to 1. */
interface Upload {
  video: boolean
  sent: number
}
/** What is on its way, by account: it goes on when the page is left. */
const uploads = shallowReactive(new Map<string, Upload>())

/** Brings pictures or a video into the library, one batch at a time; `changed` hears when it may hold more. */
export function useMaterialUpload({ isEmpty, changed }: { isEmpty: () => boolean; changed: () => void }) {
  const { save } = useSave({ about: ['new materials'], may: ['videoUpload', 'imageUpload'], changed })

  /** `pick` tells when the user has chosen something. */
  async function bring(video: boolean, pick: (begin: () => void) => Promise<readonly File[]>) {
    const account = accountKey()
    const upload = reactive<Upload>({ video, sent: 0 })
    try {
      const files = await pick(() => uploads.set(account, upload)).catch(() => undefined)
      if (!files) return toast(t('own.pickedFile.unfit'), { duration: 2000 })
      if (!files.length) return
      const fault = fileFault(files, video ? 'video' : 'image')
      if (fault) return toast(t(`own.pickedFile.${fault}`), { duration: 2000 })
      if (files.some(({ size }) => size > limits[video ? 'video' : 'picture'])) {
        const text = video ? t('own.material.videoLimit', ['50M']) : phrase('tips.uploadImgTip2', asIs('10M'))
        return toast(text, { duration: 2000 })
      }
      const wasEmpty = isEmpty()
      await save({
        send: () => uploadMaterials(files, { video, wasEmpty, onSent: share => (upload.sent = share) }),
        done: count => ({ text: phrase('tips.uploadSuccess', asIs(`${count}/${files.length}`)), duration: 2000 }),
        refused: { text: t('tips.operateError'), duration: 1500 },
      })
    } finally {
      if (uploads.get(account) === upload) uploads.delete(account)
    }
  }

  return {
    /** Missing while nothing is on its way. */
    underWay: computed(() => uploads.get(accountKey())),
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
