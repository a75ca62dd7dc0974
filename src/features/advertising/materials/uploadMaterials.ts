import { addMaterial, getMaterialList, uploadMaterial } from '@/api/advertising'
import { orNone, type Answer } from '@/api/operation'
import { accountKey } from '@/session/agent'

/** So many go up side by side: more would only slow each other down. */
const atOnce = 3

/** Stores files and gives the paths of those that were; `onSent` hears how much of all has left, from 0 to 1. */
async function store(files: readonly File[], onSent: (share: number) => void): Promise<readonly string[]> {
  const total = files.reduce((sum, { size }) => sum + size, 0)
  const sent = files.map(() => 0)
  const paths = files.map(() => '')
  const waiting = [...files.entries()]
  async function next(): Promise<void> {
    const [at, file] = waiting.shift() ?? []
    if (at === undefined || !file) return
    const answer = await uploadMaterial(file, share => {
      sent[at] = share * file.size
      onSent(sent.reduce((sum, size) => sum + size, 0) / total)
    })
    if (answer.ok) paths[at] = answer.value
    return next()
  }
  await Promise.all(Array.from({ length: atOnce }, next))
  return paths.filter(Boolean)
}

/** How often a library that can't be reached is looked at, for almost half an hour, and how often files are entered. */
const most = { looks: 30, entries: 3 }

/**
 * Enters stored files in the library. Where no reply comes, the library says what it lacks, and that is entered again: nobody
 * sends large files twice for a connection that broke at the end. "Nothing there" is also how the server refuses: only a library that
 * was empty before lacks them all then.
 */
async function enter(type: number, paths: readonly string[], wasEmpty: boolean): Promise<Answer<void>> {
  const account = accountKey()
  let answer = await addMaterial({ type, url: paths.join() })
  for (let looks = 0, entries = 1; answer.lost && looks < most.looks; looks++) {
    await new Promise(resolve => setTimeout(resolve, Math.min(2 ** looks, 60) * 1000))
    const library = await orNone(getMaterialList(), [], !wasEmpty)
    if (accountKey() !== account) break
    if (!library.ok) continue
    const lacking = paths.filter(path => !library.value.some(({ source_path }) => source_path === path))
    if (!lacking.length) return { ...library, value: undefined }
    if (entries++ === most.entries) break
    answer = await addMaterial({ type, url: lacking.join() })
  }
  return answer
}

/** Brings pictures, or a video, into the library; gives how many of them came in. */
export async function uploadMaterials(
  files: readonly File[],
  {
    video,
    wasEmpty,
    onSent,
  }: { video: boolean; /** The library held nothing so far. */ wasEmpty: boolean; onSent: (share: number) => void },
): Promise<Answer<number>> {
  const account = accountKey()
  const paths = await store(files, onSent)
  if (!paths.length || accountKey() !== account) return { ok: false, msg: '', body: undefined }
  const entered = await enter(video ? 2 : 1, paths, wasEmpty)
  return entered.ok ? { ...entered, value: paths.length } : entered
}
