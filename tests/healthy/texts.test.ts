import { isNothing } from '@/api/oddReplies'
import { everyPageReads } from './everyReply'

// Replies with texts instead of numbers, and with another form of each "nothing".
everyPageReads(value => {
  if (Array.isArray(value)) return {} // only empty lists get here
  if (isNothing(value)) return value === null ? '' : null
  return typeof value === 'number' ? String(value) : value
})
