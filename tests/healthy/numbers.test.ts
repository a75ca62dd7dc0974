import { isNothing } from '@/api/oddReplies'
import { everyPageReads, leftOut } from './everyReply'

// Replies with numbers instead of texts, and without empty fields.
everyPageReads(value => {
  if (isNothing(value)) return leftOut
  return typeof value === 'string' && /^[1-9]\d{0,14}$/.test(value) ? Number(value) : value
})
