import type { TextKey } from '@/language'
import type { Right } from '@/session/menuTable'

/** A kind of messages. `code` is the server's number for it. */
export interface MessageKind {
  code: 1 | 2 | 3 | 4
  /** Needed to see these messages. */
  right: Right
  title: TextKey
  /** The names of the two states, such as "unread" and "read". */
  untreated: TextKey
  processed: TextKey
  /** The messages can be searched by machine. */
  ofMachines?: true
}

export const messageKinds: readonly MessageKind[] = [
  {
    code: 1,
    right: 'benfitMessageSearch',
    title: 'pages.message.revenueMsg',
    untreated: 'pages.message.unread',
    processed: 'pages.message.read',
  },
  {
    code: 2,
    right: 'outOfStockMessageSearch',
    title: 'pages.message.outOfStockMsg',
    untreated: 'pages.message.untreated',
    processed: 'pages.message.processed',
    ofMachines: true,
  },
  {
    code: 3,
    right: 'abnormalMessageSearch',
    title: 'pages.message.abnormalMsg',
    untreated: 'pages.message.untreated',
    processed: 'pages.message.processed',
    ofMachines: true,
  },
  {
    code: 4,
    right: 'systemMessageSearch',
    title: 'pages.message.systemMsg',
    untreated: 'pages.message.unread',
    processed: 'pages.message.processed',
  },
]
