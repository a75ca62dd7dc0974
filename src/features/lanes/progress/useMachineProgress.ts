import { computed, shallowReactive } from 'vue'
import { upload_progress } from '@/api/uploads'
import { getMachineProgress, updateMachineProgress } from '@/api/machines'
import { orNone, type Answer } from '@/api/operation'
import { imgUrl } from '@/deployment'
import { t } from '@/language'
import { useIsOpen, usePageQuery } from '@/navigation/pageStack'
import { accountKey } from '@/session/agent'
import { useEditor } from '@/shared/page/useEditor'
import type { Merge } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import { toast } from '@/ui/notice'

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

/**
 * A picture that came meanwhile gets its own place or a free one; one that was taken away leaves its place. Where all are full, one
 * that the user has just added makes room.
 */
const mergedPictures: Merge<string[]> = (mine, known, came, takeBack) => {
  const pictures = mine.map(path => (known.includes(path) && !came.includes(path) ? '' : path))
  for (const [place, path] of came.entries()) {
    if (!path || known.includes(path) || pictures.includes(path)) continue
    const free = pictures[place] ? pictures.indexOf('') : place
    if (free < 0) takeBack()
    pictures[free < 0 ? pictures.findLastIndex(one => !came.includes(one)) : free] = path
  }
  return pictures
}

/** The pictures and the video that show how a machine was installed. */
export function useMachineProgress() {
  const machine_code = usePageQuery().text('machine_code')
  const isOpen = useIsOpen()
  const form = useForm(progressOf([]), { pictures: mergedPictures })
  const progress = form.values

  const { value, read, scroll, save, maySave } = useEditor({
    form,
    load: (): Promise<Answer<readonly string[]>> =>
      orNone(getMachineProgress({ machine_code }), [], value.value?.some(Boolean)),
    fill: progressOf,
    takenBackText: 'own.machineProgress.full',
    may: 'equipmentList',
  })

  /** Files that were uploaded but are in no set that was saved, by their paths. */
  const loose = shallowReactive(new Map<string, File>())
  /** Stores a file in its place and then the whole set; an emptied place is only forgotten with it. */
  async function store(file: File, put: (path: string) => void) {
    const account = accountKey()
    const [before] = [...loose].find(([, one]) => one === file) ?? []
    const answer = before ? { ok: true as const, value: before } : await upload_progress(file)
    if (account !== accountKey()) return answer
    if (!answer.ok) {
      if (!isOpen()) toast(t('own.request.notSaved')) // its place would have said so
      return answer
    }
    put(answer.value)
    let sent: readonly string[] = []
    const { done } = await save({
      inTurn: true, // the last one has to win
      send: () => {
        sent = [...progress.pictures, progress.video]
        return updateMachineProgress({ machine_code, machine_progress: sent.join() })
      },
    })
    if (done) sent.forEach(path => loose.delete(path))
    else loose.set(answer.value, file)
    return answer
  }
  return {
    progress,
    face: computed(() => scroll.value.face),
    read,
    maySave,
    addressOf: (path: string) => path && imgUrl + path,
    /** What shows in a place but could not be saved. After a lost reply the server may have it all the same. */
    unsentOf: (path: string) => (value.value?.includes(path) ? undefined : loose.get(path)),
    storePicture: (place: number) => (file: File) => store(file, path => (progress.pictures[place] = path)),
    storeVideo: (file: File) => store(file, path => (progress.video = path)),
  }
}
