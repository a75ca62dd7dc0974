/**
 * Lets the user take or choose one picture, in a size made for sending and, if it can be, of at most so many bytes; undefined
 * when there is none in the end. Rejects what not every browser could show. To make a large one smaller takes a moment: `onChosen`
 * hears before it.
 */
export type PicturePicker = (choice: {
  from: 'camera' | 'album'
  most?: number | undefined
  onChosen?: () => void
}) => Promise<File | undefined>
/**
 * Lets the user take one picture or choose several, sized as by `PicturePicker`; none when he gives up. That takes a moment for
 * each: `onChosen` hears before it how many they are. `onUnfit` hears of each that not every browser could show: the others go on.
 */
export type PicturesPicker = (choice: {
  from: 'camera' | 'album'
  most: number
  onChosen: (count: number) => void
  onUnfit: (file: File) => void
}) => Promise<readonly File[]>
/** Lets the user record or choose one video, as the phone offers it. */
export type VideoPicker = () => Promise<File | undefined>

type Kind = 'image' | 'video'
/** What speaks against a picked file: it is empty, or not of this kind, which a phone lets the user choose all the same. */
export function fileFault({ size, type }: File, kind: Kind): 'empty' | Kind | undefined {
  if (!size) return 'empty'
  // Some phones don't say what a file is, or only that it is one.
  const unsaid = ['', 'application/octet-stream']
  return unsaid.includes(type) || type.startsWith(`${kind}/`) ? undefined : kind
}

/** Bytes up to which a picture goes as it is. */
const small = 200 * 1024
const longestSide = 1920
/** Below it nobody recognises anything. */
const shortestSide = 480

function drawn(bitmap: ImageBitmap, side: number, type: string): Promise<Blob | null> {
  const scale = Math.min(1, side / Math.max(bitmap.width, bitmap.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(bitmap.width * scale)
  canvas.height = Math.round(bitmap.height * scale)
  canvas.getContext('2d')!.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  return new Promise(resolve => canvas.toBlob(resolve, type, 0.8))
}

/** What every browser shows. Anything else, such as an iPhone's HEIC, is sent as a JPEG. */
const shownEverywhere = /^image\/(jpeg|png|gif|webp|svg\+xml|bmp|avif)$/

/** A phone's photo has many megabytes, which neither the server nor a weak connection takes. */
async function compressed(file: File, most: number): Promise<File> {
  const goesAsItIs = shownEverywhere.test(file.type)
  if (goesAsItIs && (file.size <= Math.min(small, most) || file.type === 'image/gif')) return file // a GIF would stand still
  const bitmap = await createImageBitmap(file).catch(() => undefined)
  if (!bitmap) return file
  const type = file.type === 'image/png' ? 'image/png' : 'image/jpeg' // a PNG may have see-through parts
  try {
    let blob = await drawn(bitmap, longestSide, type)
    for (let side = longestSide; blob && blob.size > most && side > shortestSide; side *= 0.8)
      blob = await drawn(bitmap, side * 0.8, type)
    if (!blob || (goesAsItIs && blob.size >= file.size)) return file
    return new File([blob], file.name.replace(/\.\w+$/, '') + (type === 'image/png' ? '.png' : '.jpg'), { type })
  } finally {
    bitmap.close() // the next picture needs the room
  }
}

/** Whether it really is what it is called: some phones name a HEIC photo ".jpg". */
async function isShown(file: File): Promise<boolean> {
  const url = URL.createObjectURL(file)
  const picture = Object.assign(new Image(), { src: url })
  const hasCome = new Promise<boolean>(resolve => {
    picture.onload = () => resolve(true)
    picture.onerror = () => resolve(false)
  })
  return hasCome.finally(() => URL.revokeObjectURL(url))
}

/** A picture as it is sent. Rejects one that nobody could see then; what is none at all is left to `fileFault`. */
async function fit(file: File, most = Infinity): Promise<File> {
  if (fileFault(file, 'image')) return file
  const sent = await compressed(file, most)
  if (shownEverywhere.test(sent.type) && (await isShown(sent))) return sent
  throw new TypeError(`${file.name} can't be shown`)
}

/** A file field that nobody sees. */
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
    document.body.append(field) // some browsers forget a field that stands nowhere
    field.click()
  })

/** The browser's forms. */
export const pickPicture: PicturePicker = async ({ from, most, onChosen }) => {
  const [file] = await pickFiles('image/*', { camera: from === 'camera' })
  if (!file) return undefined
  onChosen?.()
  return fit(file, most)
}
export const pickPictures: PicturesPicker = async ({ from, most, onChosen, onUnfit }) => {
  const files = await pickFiles('image/*', { camera: from === 'camera', multiple: from === 'album' })
  if (files.length) onChosen(files.length)
  const small: File[] = []
  // One by one: a phone has no room for all.
  for (const file of files)
    await fit(file, most).then(
      sent => small.push(sent),
      () => onUnfit(file),
    )
  return small
}
export const pickVideo: VideoPicker = async () => (await pickFiles('video/*'))[0]
