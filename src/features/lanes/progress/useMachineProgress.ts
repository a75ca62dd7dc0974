import { upload_progress } from '@/api/uploads'
import { getMachineProgress, updateMachineProgress } from '@/api/machines'
import { orNone } from '@/api/operation'
import { imgUrl } from '@/deployment'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { accountKey } from '@/session/agent'
import { useForm } from '@/shared/page/useForm'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'

const places = 10
const isVideo = (path: string) => /\.(mp4|avi|mov|mkv|flv|wmv|webm|3gp|mpe?g|m4v|ogv)$/i.test(path)

/** What the server keeps of a machine's installation, as the page has places for it. An emptied place stays empty. */
export function progressOf(paths: readonly string[]): { pictures: string[]; video: string } {
  const pictures = paths.filter(path => !isVideo(path))
  return {
    pictures: Array.from({ length: places }, (_, n) => pictures[n] ?? ''),
    video: paths.findLast(isVideo) ?? '',
  }
}

/** The pictures and the video that show how a machine was installed. */
export function useMachineProgress() {
  const machine_code = usePageQuery().text('machine_code')
  const { values: progress, take } = useForm(progressOf([]))

  const { read, scroll } = useRecord(
    () => orNone(getMachineProgress({ machine_code }), []),
    paths => take(progressOf(paths)),
  )
  onPageShow(() => void read())

  const { save, maySave } = useSave({ may: 'equipmentList' })
  /** Stores a file in its place and then the whole set; an emptied place is only forgotten with it. */
  async function store(file: File, put: (path: string) => void) {
    const account = accountKey()
    const answer = await upload_progress(file)
    if (!answer.ok || account !== accountKey()) return answer
    put(answer.value)
    void save({
      inTurn: true, // the last one has to win
      send: () =>
        updateMachineProgress({
          machine_code,
          machine_progress: [...progress.pictures, progress.video].join(','),
        }),
    })
    return answer
  }
  return {
    progress,
    scroll,
    maySave,
    addressOf: (path: string) => path && imgUrl + path,
    storePicture: (place: number) => (file: File) => store(file, path => (progress.pictures[place] = path)),
    storeVideo: (file: File) => store(file, path => (progress.video = path)),
  }
}
