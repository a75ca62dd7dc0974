import { addMaterial, getMaterialList, uploadMaterial } from '@/api/advertising'
import { mapped, orNone, whyLost, type Answer } from '@/api/operation'
import { accountKey } from '@/session/agent'

/** So many go up side by side: more would only slow each other down. */
const atOnce = 3

/** Files that are to come into the library. */
export interface Batch {
  video: boolean
  files: readonly File[]
  /** The paths of those that were stored: nobody sends one twice that could not be entered. */
  paths: Map<File, string>
}

/** Stores files; gives why one was not. `onSent` hears how much of all has left, from 0 to 1. */
async function store({ files, paths }: Batch, onSent: (share: number) => void): Promise<Answer<string> | undefined> {
  const total = files.reduce((sum, { size }) => sum + size, 0)
  const sent = files.map(file => (paths.has(file) ? file.size : 0))
  const tell = () => onSent(sent.reduce((sum, size) => sum + size, 0) / total)
  const waiting = [...files.entries()].filter(([, file]) => !paths.has(file))
  let fault: Answer<string> | undefined
  async function next(): Promise<void> {
    const [at, file] = waiting.shift() ?? []
    if (at === undefined || !file) return
    const answer = await uploadMaterial(file, share => {
      sent[at] = share * file.size
      tell()
    })
    if (answer.ok) paths.set(file, answer.value)
    else if (!fault || fault.lost) fault = answer // what the server says tells more than a lost connection
    return next()
  }
  tell()
  await Promise.all(Array.from({ length: atOnce }, next))
  return fault
}

/** How often a library that can't be reached is looked at, for almost half an hour, and how often files are entered. */
const most = { looks: 30, entries: 3 }

/**
 * Enters stored files in the library. Where no reply comes, the library says what it lacks, and that is entered again: nobody
 * sends large files twice for a connection that broke at the end. After an earlier try (`isAgain`) it is asked first. "Nothing there"
 * is also how the server refuses: only a library that was empty before lacks them all then.
 */
async function enter(
  type: number,
  paths: readonly string[],
  { wasEmpty, isAgain }: { wasEmpty: boolean; isAgain: boolean },
): Promise<Answer<void>> {
  const account = accountKey()
  const add = (paths: readonly string[]) => addMaterial({ type, url: paths.join() })
  let answer: Answer<void> = isAgain ? { ok: false, msg: '', body: undefined, lost: 'failed' } : await add(paths)
  for (let looks = 0, entries = isAgain ? 0 : 1; answer.lost && looks < most.looks; looks++) {
    await new Promise(resolve => setTimeout(resolve, Math.min(2 ** looks, 60) * 1000))
    const library = await orNone(getMaterialList(), [], !wasEmpty)
    if (accountKey() !== account) break
    if (!library.ok) continue
    const lacking = paths.filter(path => !library.value.some(({ source_path }) => source_path === path))
    if (!lacking.length) return { ...library, value: undefined }
    if (entries++ === most.entries) break
    answer = await add(lacking)
  }
  return answer
}

/**
 * Brings pictures, or a video, into the library; gives those that came in. The others can be brought again. `wasEmpty`: the library
 * held nothing so far.
 */
export async function uploadMaterials(
  batch: Batch,
  { wasEmpty, onSent }: { wasEmpty: boolean; onSent: (share: number) => void },
): Promise<Answer<readonly File[]>> {
  const { video, files, paths } = batch
  const account = accountKey()
  const isAgain = paths.size > 0
  const fault = await store(batch, onSent)
  if (!paths.size || accountKey() !== account)
    return { ok: false, msg: fault ? (fault.lost ? whyLost(fault) : fault.msg) : '', body: undefined }
  const inOrder = files.flatMap(file => paths.get(file) ?? []) // as they were chosen, not as they arrived
  const entered = await enter(video ? 2 : 1, inOrder, { wasEmpty, isAgain })
  return mapped(entered, () => files.filter(file => paths.has(file)))
}
