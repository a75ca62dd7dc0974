import { isNothing } from '@/api/oddReplies'
import { everyPageReads, leftOut } from './everyReply'

// Turns texts into numbers where possible, and leaves out every "nothing".
everyPageReads(value => {
  if (isNothing(value)) return leftOut
  return typeof value === 'string' && /^[1-9]\d{0,14}$/.test(value) ? Number(value) : value
})
