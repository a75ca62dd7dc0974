/** Lets the user take or choose one picture, in a size made for sending; undefined when there is none in the end. */
export type PicturePicker = (choice: { from: 'camera' | 'album' }) => Promise<File | undefined>

/** Bytes up to which a picture goes as it is. */
const small = 200 * 1024
const longestSide = 1920

/** A phone's photo has many megabytes, which neither the server nor a weak connection takes. */
async function compressed(file: File): Promise<File> {
  if (file.size <= small || file.type === 'image/gif') return file // a GIF would stand still
  const bitmap = await createImageBitmap(file).catch(() => undefined)
  if (!bitmap) return file
  const scale = Math.min(1, longestSide / Math.max(bitmap.width, bitmap.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(bitmap.width * scale)
  canvas.height = Math.round(bitmap.height * scale)
  canvas.getContext('2d')!.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  bitmap.close()
  const type = file.type === 'image/png' ? 'image/png' : 'image/jpeg' // a PNG may have see-through parts
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, type, 0.8))
  if (!blob || blob.size >= file.size) return file
  return new File([blob], file.name.replace(/\.\w+$/, '') + (type === 'image/png' ? '.png' : '.jpg'), { type })
}

/** The browser's form: a file field that nobody sees. */
export const pickPicture: PicturePicker = ({ from }) =>
  new Promise(resolve => {
    const field = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', hidden: true })
    if (from === 'camera') field.capture = 'environment'
    const end = (file?: File) => {
      field.remove()
      resolve(file && compressed(file))
    }
    field.addEventListener('change', () => end(field.files?.[0]))
    field.addEventListener('cancel', () => end())
    document.body.append(field) // some browsers forget a field that stands nowhere
    field.click()
  })
