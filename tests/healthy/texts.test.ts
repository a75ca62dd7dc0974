import { isNothing } from '@/api/oddReplies'
import { everyPageReads } from './everyReply'

// Turns numbers into texts, null into "", an empty list into {}, and any other "nothing" into null.
everyPageReads(value => {
  if (Array.isArray(value)) return {}
  if (isNothing(value)) return value === null ? '' : null
  return typeof value === 'number' ? String(value) : value
})
