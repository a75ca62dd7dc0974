/** Sends a form with a file in it; `onProgress` hears, each time that something has left or come, how much has left: from 0 to 1. */
export type FormSender = (
  address: string,
  form: FormData,
  watch: { signal: AbortSignal; onProgress: (sent: number) => void },
) => Promise<{ statusCode: number; text: string }>

/** The browser's form: its newer requests don't tell what has left. */
export const sendForm: FormSender = (address, form, { signal, onProgress }) =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('POST', address)
    request.upload.addEventListener('progress', ({ loaded, total }) => onProgress(total && loaded / total))
    request.addEventListener('progress', () => onProgress(1))
    request.addEventListener('load', () => resolve({ statusCode: request.status, text: request.responseText }))
    request.addEventListener('error', () => reject(new TypeError('connection lost')))
    signal.addEventListener('abort', () => {
      request.abort()
      reject(signal.reason as Error)
    })
    request.send(form)
  })
