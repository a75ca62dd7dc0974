import { computed, reactive, watch } from 'vue'
import { upload_progress } from '@/api/uploads'
import { getMachineProgress, updateMachineProgress } from '@/api/machines'
import { mapped, orNone, type Answer } from '@/api/operation'
import { imgUrl } from '@/deployment'
import { listed, phrase, question, t } from '@/language'
import { useMachineQuery } from '@/shared/machines/machineQuery'
import { useEditor } from '@/shared/page/useEditor'
import type { Merge } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import { keepUnstored, lostUpload, uploadInFlight, trackUpload, useLossNotice } from '@/shared/unstored'

const places = 10
const filesIn = (slots?: readonly string[]) => slots?.filter(Boolean).join()
const isVideo = (path: string) => /\.(mp4|avi|mov|mkv|flv|wmv|webm|3gp|mpe?g|m4v|ogv)$/i.test(path)

/** Distributes the stored files to the page's slots. An empty slot is stored as '', so pictures keep their places. */
export function progressOf(paths: readonly string[]): { pictures: string[]; video: string } {
  const pictures = paths.filter(path => !isVideo(path))
  return {
    pictures: Array.from({ length: places }, (_, n) => pictures[n] ?? ''),
    video: paths.findLast(isVideo) ?? '',
  }
}

/**
 * Applies a colleague's additions and removals. An added picture whose slot is taken moves to a free one. If none is free, the last
 * picture that the user has added gives way.
 */
const mergedPictures: Merge<string[]> = (mine, base, theirs, onConflict) => {
  const pictures = mine.map(path => (base.includes(path) && !theirs.includes(path) ? '' : path))
  for (const [place, path] of theirs.entries()) {
    if (!path || base.includes(path) || pictures.includes(path)) continue
    const free = pictures[place] ? pictures.indexOf('') : place
    if (free < 0) onConflict()
    pictures[free < 0 ? pictures.findLastIndex(one => !theirs.includes(one)) : free] = path
  }
  return pictures
}

interface Photo {
  file: File
  /** The slot's previous contents, oldest first. */
  before: readonly string[]
  /** The server's path, once uploaded. A retry then only saves. */
  path: string
}
const unstoredOf = keepUnstored<Photo>()

/** Edits a machine's installation pictures and video. The last slot is the video's. */
export function useMachineProgress() {
  const { machine_code, machine_title } = useMachineQuery()
  const sayLost = useLossNotice()
  const form = useForm(progressOf([]), { pictures: mergedPictures })
  const progress = form.values

  const { value, read, scroll, save, maySave } = useEditor({
    form,
    async load(): Promise<Answer<readonly string[]>> {
      const answer = await orNone(getMachineProgress({ machine_code }), [], value.value?.some(Boolean))
      // The same files keep their slots, even if the server lists no empty ones.
      return mapped(answer, now => (filesIn(now) === filesIn(value.value) ? value.value! : now))
    },
    fill: progressOf,
    conflictText: 'own.machineProgress.full',
    notStored: 'own.pictureSlot.failed',
    may: 'equipmentList',
  })

  const heldIn = (place: number) => progress.pictures[place] ?? progress.video
  function put(place: number, path: string) {
    if (place < places) progress.pictures[place] = path
    else progress.video = path
  }
  const nameOf = (place: number) =>
    place < places ? phrase('pages.machine.progressImg', place + 1) : t('pages.machine.progressVideo')

  const photos = unstoredOf(machine_code)
  // A file whose save got no reply may have been stored.
  watch(value, (stored = []) => {
    for (const [place, { chosen }] of photos) if (chosen.path && stored.includes(chosen.path)) photos.delete(place)
  })

  /** The file that couldn't be stored in this slot, unless another one has taken the slot since. */
  function lostIn(place: number): Photo | undefined {
    const photo = lostUpload(photos, place)
    return photo && [...photo.before, photo.path].includes(heldIn(place)) ? photo : undefined
  }

  async function sendAll() {
    const sent = [...progress.pictures, progress.video]
    const answer = await updateMachineProgress({ machine_code, machine_progress: sent.join() })
    // While `value` has files, `load` takes "nothing there" for a refusal. So the last file goes even if the reply is lost.
    if (answer.ok || (answer.lost && !sent.some(Boolean))) value.value = sent
    return answer
  }

  /** Uploads a file, then saves all slots. */
  async function store(place: number, file: File): Promise<{ ok: boolean; msg?: string }> {
    const earlier = lostIn(place)
    const photo =
      earlier?.file === file ? earlier : { file, before: [...(earlier?.before ?? []), heldIn(place)], path: '' }
    const sending = trackUpload(photos, place, photo)
    if (!photo.path) {
      const answer = await upload_progress(file)
      if (!sending.isWanted()) return answer
      if (!answer.ok) {
        sending.lost()
        sayLost(listed([machine_title || machine_code || '', nameOf(place)]), answer.msg)
        return answer
      }
      photo.path = answer.value
    }
    put(place, photo.path)
    const { done } = await save({ queued: true, send: sendAll }) // one save at a time, since each sends all slots
    sending[done ? 'arrived' : 'lost']()
    return { ok: true }
  }

  /** The slots whose file is being removed. */
  const removing = reactive(new Set<number>())
  async function remove(place: number) {
    const former = heldIn(place)
    removing.add(place)
    await save({
      queued: true,
      called: nameOf(place),
      checks: () => [heldIn(place) !== former && t('own.request.changed')],
      question: question('common.delete'),
      danger: true,
      async send() {
        put(place, '')
        const answer = await sendAll()
        if (answer.ok) photos.delete(place)
        else {
          put(place, former)
          form.markSent() // otherwise, the next load would take the file for a new one
        }
        return answer
      },
    })
    removing.delete(place)
  }

  return {
    progress,
    status: computed(() => scroll.value.status),
    read,
    /** The props of a slot's `PictureSlot`. */
    slotOf: (place: number) => ({
      picture: heldIn(place) && imgUrl + heldIn(place),
      label: nameOf(place),
      upload: maySave.value ? (file: File) => store(place, file) : undefined,
      unsent: lostIn(place)?.file,
      isSending: Boolean(uploadInFlight(photos, place)) || removing.has(place),
      onRemove: () => void remove(place),
      onGiveUp() {
        put(place, lostIn(place)?.before[0] ?? '')
        photos.delete(place)
      },
    }),
  }
}
