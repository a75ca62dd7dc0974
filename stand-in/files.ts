import type { World } from './world'

/** Stores the bytes of uploaded files. The `World` only lists the files, because it is saved after every change. */
export interface FileStore {
  write(path: string, file: File): Promise<void>
  /** Includes the byte `last`. */
  read(path: string, first: number, last: number): BodyInit
  remove(path: string): void
}

export function filesInMemory(): FileStore {
  const files = new Map<string, File>()
  return {
    async write(path, file) {
      files.set(path, file)
    },
    read: (path, first, last) => files.get(path)!.slice(first, last + 1),
    remove: path => void files.delete(path),
  }
}

/** In bytes, for all uploaded files together. */
const mostKept = 1_000_000_000

interface Uploads {
  world: World
  store: FileStore
}
export function dropFiles(paths: readonly string[], { world, store }: Uploads): void {
  const files = Object.entries(world.files)
  for (const [path] of files) if (paths.includes(path)) store.remove(path)
  world.files = Object.fromEntries(files.filter(([path]) => !paths.includes(path)))
}

/** Returns the file's new path. Drops the oldest files beyond `mostKept`; their paths then return a generated picture. */
export async function keepFile(file: File, { world, store }: Uploads): Promise<string> {
  const path = `/pictures/${world.nextId++}${/\.\w+$/.exec(file.name)?.[0] ?? '.jpg'}`
  await store.write(path, file)
  world.files[path] = { type: file.type, size: file.size }
  let room = mostKept
  const newestFirst = Object.entries(world.files).reverse()
  const old = newestFirst.filter(([, { size }]) => (room -= size) < 0).map(([path]) => path)
  dropFiles(old, { world, store })
  return path
}

/** Types that a browser may display. Not SVG, which can hold scripts. */
const displayable = /^(image\/(png|jpeg|gif|webp|avif|bmp|heic|heif)|video\/[\w.-]+)$/

interface Kept {
  type: string
  size: number
  read: (first: number, last: number) => BodyInit
}
/** Sends a file, or the requested range. Without ranges, some phones play no video. */
export function sendFile(request: Request, { type, size, read }: Kept): Response {
  const headers = {
    'Content-Type': displayable.test(type) ? type : 'application/octet-stream',
    'X-Content-Type-Options': 'nosniff',
    'Accept-Ranges': 'bytes',
  }
  const [asked, from, to] = /^bytes=(\d*)-(\d*)$/.exec(request.headers.get('Range') ?? '') ?? []
  const first = from ? Number(from) : to ? Math.max(0, size - Number(to)) : 0
  const last = from && to ? Math.min(Number(to), size - 1) : size - 1
  if (asked && first > last) return new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${size}` } })
  return new Response(size ? read(first, last) : null, {
    status: asked ? 206 : 200,
    headers: {
      ...headers,
      'Content-Length': String(last - first + 1),
      ...(asked && { 'Content-Range': `bytes ${first}-${last}/${size}` }),
    },
  })
}
