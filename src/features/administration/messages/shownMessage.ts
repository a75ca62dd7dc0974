/*
 * Turns a message of any kind into one common shape, so that the page needs no knowledge of the
 * kinds. `shownMessage` picks the builder by the kind's code: revenue becomes figures, messages
 * about machines become facts to unfold, and system messages are first taken apart by
 * `systemMessage`.
 */
import type { MessageRecord } from '@/api/administration'
import { rounded } from '@/domain/money'
import { locale, t } from '@/language'
import { price } from '@/shared/currency'
import { facts } from '@/shared/facts/facts'
import type { MessageKind } from './kinds'
import { systemMessage } from './systemMessage'

/**
 * `title` and `notes` are visible while the message is folded; `text` exists only for system
 * messages.
 */
interface ShownMessage {
  title: string
  /** Lines below the title. */
  notes: string[]
  /** Always shown: a message with figures doesn't fold. */
  figures?: { label: string; value: string }[]
  /** Shown when the message is unfolded. */
  rows: ReturnType<typeof facts>
  /** The text to copy. */
  text?: () => string
}

const revenue = ({ date, num, money, profit }: MessageRecord): ShownMessage => ({
  title: date,
  notes: [],
  figures: [
    { label: t('pages.order.orderNum'), value: rounded(num) },
    { label: t('pages.order.revenue'), value: price(money) },
    { label: t('pages.statistics.profit'), value: price(profit) },
  ],
  rows: [],
})

/**
 * Serves codes 2 and 3, which differ only in their first facts. The first note joins what is
 * present: "C2 · Station", or just "C2" without a place.
 */
const ofMachine = (kind: MessageKind, message: MessageRecord): ShownMessage => ({
  title: message.machine_title,
  notes: [[message.code, message.place_title].filter(Boolean).join(' · '), message.time],
  rows: facts(
    ...(kind.code === 2
      ? ([['pages.message.outOfStockChannel', message.name]] as const)
      : ([
          ['pages.message.exceptionCode', message.recode_code],
          ['pages.message.abnormalCause', message.recode_reason],
        ] as const)),
    ['pages.message.handlingMethod', locale.value === 'zh' ? message.problem_handle : message.problem_handle_us],
    ['pages.market.machineAddress', message.address],
  ),
})

/**
 * Without a name, `about` moves up to the title, and the filter drops it from the notes so that it
 * isn't shown twice.
 */
function ofPlatform(message: MessageRecord): ShownMessage {
  const { name, about, lines, text } = systemMessage(message)
  return { title: name || about, notes: [name && about, message.time].filter(Boolean), rows: facts(...lines), text }
}

/**
 * The last branch takes each code other than 1 and 4, so a new kind would be shown as one about a
 * machine.
 */
export const shownMessage = (kind: MessageKind, message: MessageRecord): ShownMessage =>
  kind.code === 1 ? revenue(message) : kind.code === 4 ? ofPlatform(message) : ofMachine(kind, message)
