import { baseUrl, developmentMode } from '@/deployment'
import { phone } from '@/platform/phone'
import { type Answer, answered, type Reader, text } from './operation'
import { exchange, type HttpResult, parsed, withValue } from './request'

export interface UploadDescription {
  url: string
  /** The form field for the file. */
  name: string
  file: File
  formData?: Record<string, unknown>
  https?: string
  /** Receives the progress, from 0 to 1. */
  onSent?: ((share: number) => void) | undefined
}

/** Uploads a file, without token and account fields. */
export function upload({
  url,
  name,
  file,
  formData = {},
  https = baseUrl,
  onSent,
}: UploadDescription): Promise<HttpResult> {
  const body = new FormData()
  for (const [field, value] of withValue(formData)) body.append(field, String(value))
  body.append(name, file)
  return exchange(async (signal, restartTimeout) => {
    const onProgress = (sent: number) => {
      restartTimeout() // a video takes minutes on a weak connection
      onSent?.(sent)
    }
    const reply = await phone.sendForm(https + url, body, { signal, onProgress })
    return { statusCode: reply.status, data: await reply.text() }
  })
}

const sendFile = (
  url: string,
  name: string,
  file: File,
  formData: Record<string, unknown>,
  read: Reader<string>,
  onSent?: (share: number) => void,
) =>
  answered(
    upload({ url, name, file, formData, onSent }).then(reply => ({ ...reply, data: parsed(String(reply.data)) })),
    read,
  )

/** Stores a picture or video. Returns its path below `imgUrl`. Only deployments 1 and 3 send `formData`. */
export const uploads = (
  file: File,
  formData?: Record<string, unknown>,
  onSent?: (share: number) => void,
): Promise<Answer<string>> =>
  sendFile(
    '/nomall/wx/uploads',
    'image',
    file,
    ((developmentMode === 1 || developmentMode === 3) && formData) || { image: file.name },
    text(),
    onSent,
  )

/** Stores a picture or video of a machine's installation. Returns its path. */
export const upload_progress = (
  file: File,
  formData: Record<string, unknown> = { image: file.name },
): Promise<Answer<string>> =>
  sendFile('/new_admin/machine/progress_upload', 'file', file, formData, {
    from: ({ data }) => (data?.list || data?.url) as string | undefined,
  })
