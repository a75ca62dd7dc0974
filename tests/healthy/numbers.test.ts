import { isNothing } from '@/api/oddReplies'
import { everyPageReads, left } from './everyReply'

// Texts are numbers where they can be, and nothing is left out.
everyPageReads(value => {
  if (isNothing(value)) return left
  return typeof value === 'string' && /^[1-9]\d{0,14}$/.test(value) ? Number(value) : value
})
