import type { Answer } from '@/api/operation'

/** The server's words for what it has already: as good as done. */
const repeated = '重复操作'
export const orRepeated = async (asked: Promise<Answer<void>>): Promise<Answer<void>> => {
  const answer = await asked
  return !answer.ok && answer.state === 0 && answer.msg === repeated
    ? { ...answer, ok: true, value: undefined }
    : answer
}

/** What the app itself finds before a request, in the form of the server's answer. */
export const passed: Answer<void> = { ok: true, value: undefined, msg: '', body: undefined }
export const refusal = (msg: string): Answer<void> => ({ ok: false, state: 0, msg, body: undefined })
