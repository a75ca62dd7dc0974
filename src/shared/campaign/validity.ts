import { openDay } from '@/domain/dates'
import { asIs, phrase, t } from '@/language'
import { runsWhen } from './schedule'

/** A range on one line. Either end may be open. */
function span([first, last]: readonly [string, string]): string {
  const ends = phrase(asIs(first), 'components.select.to', asIs(last))
  const text =
    first === openDay ? t('own.period.until', [last]) : last === openDay ? t('own.period.from', [first]) : ends
  return text.replaceAll(' ', '\u00a0')
}

/** When a campaign runs, as a line of text. */
export function validity(stored: Parameters<typeof runsWhen>[0]): string {
  const { days, times } = runsWhen(stored)
  if (!days && !times) return t('pages.market.foreverValid').trim()
  return [days ? span(days) : t('pages.advertisement.dateUnLimit'), times && span(times)].filter(Boolean).join(' · ')
}
