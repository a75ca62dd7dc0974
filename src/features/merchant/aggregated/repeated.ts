import type { Answer } from '@/api/operation'

/** The server's message for a repeated request, which counts as success. */
const repeated = '重复操作'
export const acceptRepeated = async (asked: Promise<Answer<void>>): Promise<Answer<void>> => {
  const answer = await asked
  return !answer.ok && answer.state === 0 && answer.msg === repeated
    ? { ...answer, ok: true, value: undefined }
    : answer
}

/** Results of checks before a request, in the form of answers. */
export const passed: Answer<void> = { ok: true, value: undefined, msg: '', body: undefined }
export const refusal = (msg: string): Answer<void> => ({ ok: false, state: 0, msg, body: undefined })
