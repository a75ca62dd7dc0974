import { computed, shallowReactive, watch } from 'vue'
import { upload_progress } from '@/api/uploads'
import { getMachineProgress, updateMachineProgress } from '@/api/machines'
import { orNone, type Answer } from '@/api/operation'
import { imgUrl } from '@/deployment'
import { listed, phrase, t } from '@/language'
import { useIsOpen, useOnTop } from '@/navigation/pageStack'
import { accountKey } from '@/session/agent'
import { onSessionEnd } from '@/session/endSession'
import { useMachineQuery } from '@/shared/machines/machineQuery'
import { useEditor } from '@/shared/page/useEditor'
import type { Merge } from '@/shared/page/merges'
import { voiceOf } from '@/shared/page/outcome'
import { useForm } from '@/shared/page/useForm'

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

interface Photo {
  file: File
  /** What its place held when it was chosen. */
  before: string
  /** Where the file lies, once it was uploaded: a large video isn't sent twice because the set could not be saved. */
  path: string
  /** Else it is on its way. */
  isLost: boolean
}
/**
 * What is on its way or could not be stored, by account and machine, then by place: who opens the page again sees the one, and can
 * send the other.
 */
const unsent = new Map<string, Map<number, Photo>>()
onSessionEnd(() => unsent.clear())

/** The pictures and the video that show how a machine was installed. The video's place comes after those of the pictures. */
export function useMachineProgress() {
  const { machine_code, machine_title } = useMachineQuery()
  const isOpen = useIsOpen()
  const isOnTop = useOnTop()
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

  const heldIn = (place: number) => progress.pictures[place] ?? progress.video
  function put(place: number, path: string) {
    if (place < places) progress.pictures[place] = path
    else progress.video = path
  }
  const nameOf = (place: number) =>
    place < places ? phrase('pages.machine.progressImg', place + 1) : t('pages.machine.progressVideo')

  const key = `${accountKey()} ${machine_code}`
  const photos = unsent.get(key) ?? shallowReactive(new Map<number, Photo>())
  unsent.set(key, photos)
  function forget(stored: readonly string[] = []) {
    for (const [place, { path }] of photos) if (path && stored.includes(path)) photos.delete(place)
  }
  watch(value, forget) // a set that was saved without a reply has it, too

  /** Stores a file in its place and then the whole set; an emptied place is only forgotten with it. */
  async function store(place: number, file: File): Promise<{ ok: boolean; msg?: string }> {
    const account = accountKey()
    const earlier = photos.get(place)
    const known = earlier?.file === file ? earlier : { file, before: heldIn(place), path: '' }
    const photo: Photo = { ...known, isLost: false }
    photos.set(place, photo)
    const lose = () => photos.set(place, { ...photo, isLost: true })
    if (!photo.path) {
      const answer = await upload_progress(file)
      if (account !== accountKey()) return answer
      if (!answer.ok) {
        lose()
        const { say } = voiceOf(isOnTop, listed([machine_title || machine_code || '', nameOf(place)]))
        if (!isOpen()) say({ text: answer.msg || t('own.pictureSlot.lost'), duration: 4000 }) // else its place says so
        return answer
      }
      photo.path = answer.value
    }
    put(place, photo.path)
    let sent: readonly string[] = []
    const { done } = await save({
      inTurn: true, // the last one has to win
      send: () => {
        sent = [...progress.pictures, progress.video]
        return updateMachineProgress({ machine_code, machine_progress: sent.join() })
      },
    })
    if (done) {
      photos.delete(place)
      forget(sent)
    } else lose()
    return { ok: true }
  }

  /** What could not be stored, unless its place has been given to another one since. */
  function unsentIn(place: number): File | undefined {
    const photo = photos.get(place)
    return photo?.isLost && [photo.before, photo.path].includes(heldIn(place)) ? photo.file : undefined
  }
  return {
    progress,
    face: computed(() => scroll.value.face),
    read,
    /** For the `PictureSlot` of a place. */
    slotOf: (place: number) => ({
      picture: heldIn(place) && imgUrl + heldIn(place),
      label: nameOf(place),
      upload: maySave.value ? (file: File) => store(place, file) : undefined,
      unsent: unsentIn(place),
      isSending: photos.get(place)?.isLost === false,
      onRemove() {
        photos.delete(place)
        put(place, '')
      },
    }),
  }
}
