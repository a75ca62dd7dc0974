/**
 * Lets the user take or choose one picture, and shrinks it, if possible to `maxBytes`. Undefined if he cancels. Rejects if
 * the picture can't be converted to a type that every browser shows. `onChosen` runs before the shrinking, which takes a moment.
 */
export type PicturePicker = (choice: {
  from: 'camera' | 'album'
  maxBytes?: number | undefined
  onChosen?: () => void
}) => Promise<File | undefined>
/**
 * Lets the user take one picture or choose several, and shrinks them. Empty if he cancels. `onChosen` receives their number before
 * the shrinking. Pictures that can't be converted for all browsers go to `onUnfit` instead of the result.
 */
export type PicturesPicker = (choice: {
  from: 'camera' | 'album'
  maxBytes: number
  onChosen: (count: number) => void
  onUnfit: (file: File) => void
}) => Promise<readonly File[]>
/** Lets the user choose a video or, on some phones, record one. */
export type VideoPicker = () => Promise<File | undefined>

type Kind = 'image' | 'video'
/** The error of a picked file: 'empty', or the kind that it should have been. Some phones let the user pick any file. */
export function fileFault({ size, type }: File, kind: Kind): 'empty' | Kind | undefined {
  if (!size) return 'empty'
  // Some phones report no type, or only a general one.
  const unsaid = ['', 'application/octet-stream']
  return unsaid.includes(type) || type.startsWith(`${kind}/`) ? undefined : kind
}

/** Pictures up to this many bytes aren't shrunk. */
const small = 200 * 1024
/** Shrunk pictures are at most this many px wide or high. */
const usualSide = 1920
/** Smaller pictures aren't shrunk further, even with too many bytes: they would be unrecognisable. */
const smallestSide = 480

function drawn(bitmap: ImageBitmap, side: number, type: string): Promise<Blob | null> {
  const scale = Math.min(1, side / Math.max(bitmap.width, bitmap.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(bitmap.width * scale)
  canvas.height = Math.round(bitmap.height * scale)
  canvas.getContext('2d')!.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  return new Promise(resolve => canvas.toBlob(resolve, type, 0.8))
}

/** The types that every browser shows. Others, such as an iPhone's HEIC, are sent as a JPEG. */
const shownEverywhere = /^image\/(jpeg|png|gif|webp|svg\+xml|bmp|avif)$/

/** Shrinks a picture: a phone's photo is too large for the server and for weak connections. */
async function compressed(file: File, maxBytes: number): Promise<File> {
  const goesAsItIs = shownEverywhere.test(file.type)
  if (goesAsItIs && (file.size <= Math.min(small, maxBytes) || file.type === 'image/gif')) return file // a GIF would lose its animation
  const bitmap = await createImageBitmap(file).catch(() => undefined)
  if (!bitmap) return file
  const type = file.type === 'image/png' ? 'image/png' : 'image/jpeg' // a PNG may be transparent
  try {
    let blob = await drawn(bitmap, usualSide, type)
    for (let side = usualSide; blob && blob.size > maxBytes && side > smallestSide; side *= 0.8)
      blob = await drawn(bitmap, side * 0.8, type)
    if (!blob || (goesAsItIs && blob.size >= file.size)) return file
    return new File([blob], file.name.replace(/\.\w+$/, '') + (type === 'image/png' ? '.png' : '.jpg'), { type })
  } finally {
    bitmap.close() // frees memory for the next picture
  }
}

/** Whether the browser can show a picture. Some phones name a HEIC photo ".jpg". */
async function isShown(file: File): Promise<boolean> {
  const url = URL.createObjectURL(file)
  const picture = Object.assign(new Image(), { src: url })
  const hasLoaded = new Promise<boolean>(resolve => {
    picture.onload = () => resolve(true)
    picture.onerror = () => resolve(false)
  })
  return hasLoaded.finally(() => URL.revokeObjectURL(url))
}

/**
 * Prepares a picture for sending. Rejects if it can't be converted to a type that every browser shows. Returns other files
 * unchanged: the picker's caller checks them with `fileFault`.
 */
async function fit(file: File, maxBytes = Infinity): Promise<File> {
  if (fileFault(file, 'image')) return file
  const sent = await compressed(file, maxBytes)
  if (shownEverywhere.test(sent.type) && (await isShown(sent))) return sent
  throw new TypeError(`${file.name} can't be shown`)
}

/** Opens the browser's file dialog through a hidden field. */
const pickFiles = (accept: string, { camera = false, multiple = false } = {}): Promise<readonly File[]> =>
  new Promise(resolve => {
    const field = Object.assign(document.createElement('input'), { type: 'file', accept, multiple, hidden: true })
    if (camera) field.capture = 'environment'
    const end = () => {
      field.remove()
      resolve([...(field.files ?? [])])
    }
    field.addEventListener('change', end)
    field.addEventListener('cancel', end)
    document.body.append(field) // some browsers drop a field that is outside the document
    field.click()
  })

/** The browser's pickers. A native shell may have others. */
export const pickPicture: PicturePicker = async ({ from, maxBytes, onChosen }) => {
  const [file] = await pickFiles('image/*', { camera: from === 'camera' })
  if (!file) return undefined
  onChosen?.()
  return fit(file, maxBytes)
}
export const pickPictures: PicturesPicker = async ({ from, maxBytes, onChosen, onUnfit }) => {
  const files = await pickFiles('image/*', { camera: from === 'camera', multiple: from === 'album' })
  if (files.length) onChosen(files.length)
  const fitted: File[] = []
  // One by one: a phone lacks the memory for all at once.
  for (const file of files)
    await fit(file, maxBytes).then(
      sent => fitted.push(sent),
      () => onUnfit(file),
    )
  return fitted
}
export const pickVideo: VideoPicker = async () => (await pickFiles('video/*'))[0]
