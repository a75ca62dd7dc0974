import { formatDate } from '@/domain/dates'
import { onSeenAgain } from './onSeenAgain'

/** Runs when the app is seen again and it is another day: a phone that wakes in the morning has yesterday's figures. */
export function onNewDay(run: () => void): void {
  const today = () => formatDate(new Date(), 'yyyy-MM-dd')
  let seen = today()
  onSeenAgain(() => {
    if (seen === today()) return
    seen = today()
    run()
  })
}
