import type { TextKey } from '@/language'
import type { Right } from '@/session/menuTable'

/** The kinds of messages in the order of their tabs; `code` is what the server calls them. */
export interface MessageKind {
  code: 1 | 2 | 3 | 4
  /** Who sees them. */
  right: Right
  title: TextKey
  /** What one that is new is called in their count, and one that was dealt with. */
  untreated: TextKey
  processed: TextKey
  /** They are about machines, by which they can be searched. */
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
