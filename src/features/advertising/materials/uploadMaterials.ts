import { addMaterial, getMaterialList, uploadMaterial } from '@/api/advertising'
import { mapped, orNone, whyLost, type Answer } from '@/api/operation'
import { accountKey } from '@/session/agent'

/** More uploads in parallel would only slow each other down. */
const atOnce = 3

/** Files to add to the library. */
export interface Batch {
  video: boolean
  files: readonly File[]
  /** The paths of stored files, which aren't sent again. */
  paths: Map<File, string>
}

/** Stores files on the server. Returns a failure, if any. `onSent` receives the progress, from 0 to 1. */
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
    else if (!fault || fault.lost) fault = answer // a refusal tells more than a lost connection
    return next()
  }
  tell()
  await Promise.all(Array.from({ length: atOnce }, next))
  return fault
}

/** How many times at most to load the library (`looks`, over some 25 minutes) and to add files to it (`entries`). */
const most = { looks: 30, entries: 3 }

/**
 * Adds stored files to the library. After a lost reply, and on a retry (`isAgain`), first loads the library, and adds only what is
 * missing. `type`: 1 pictures, 2 videos.
 */
async function addToLibrary(
  type: number,
  paths: readonly string[],
  { wasEmpty, isAgain }: { wasEmpty: boolean; isAgain: boolean },
): Promise<Answer<void>> {
  const account = accountKey()
  const add = (paths: readonly string[]) => addMaterial({ type, url: paths.join() })
  let answer: Answer<void> = isAgain ? { ok: false, msg: '', body: undefined, lost: 'failed' } : await add(paths)
  for (let looks = 0, entries = isAgain ? 0 : 1; answer.lost && looks < most.looks; looks++) {
    await new Promise(resolve => setTimeout(resolve, Math.min(2 ** looks, 60) * 1000))
    // State 0 may be a refusal, so the library counts as empty only if it was before.
    const library = await orNone(getMaterialList(), [], !wasEmpty)
    if (accountKey() !== account) break // the user has signed in with another account
    if (!library.ok) continue
    const lacking = paths.filter(path => !library.value.some(({ source_path }) => source_path === path))
    if (!lacking.length) return { ...library, value: undefined }
    if (entries++ === most.entries) break
    answer = await add(lacking)
  }
  return answer
}

/** Adds pictures or a video to the library. Returns the added files; the others can be retried. */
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
  const inOrder = files.flatMap(file => paths.get(file) ?? [])
  const entered = await addToLibrary(video ? 2 : 1, inOrder, { wasEmpty, isAgain })
  return mapped(entered, () => files.filter(file => paths.has(file)))
}
