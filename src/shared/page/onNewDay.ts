import { dayOf } from '@/domain/dates'
import { onSeenAgain } from './onSeenAgain'

/** Runs when the app is seen again and it is another day: a phone that wakes in the morning has yesterday's figures. */
export function onNewDay(run: () => void): void {
  let seen = dayOf()
  onSeenAgain(() => {
    if (seen === dayOf()) return
    seen = dayOf()
    run()
  })
}
