import { isNothing } from '@/api/oddReplies'
import { everyPageReads } from './everyReply'

// Numbers are texts; nothing is null, an empty text where it was null, and a record without fields where it was an empty list.
everyPageReads(value => {
  if (Array.isArray(value)) return {}
  if (isNothing(value)) return value === null ? '' : null
  return typeof value === 'number' ? String(value) : value
})
