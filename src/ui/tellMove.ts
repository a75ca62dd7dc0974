import { nextTick } from 'vue'
import { t } from '@/language'
import { restoreFocus, placeInPage } from '@/navigation/focus'
import { speak } from './speak'

/** Call when a button moves its row. Keeps the focus at the button or near it, and announces the new position. */
export async function tellMove(event: Event, name: string, at: number, all: number): Promise<void> {
  const place = placeInPage(event.currentTarget as HTMLElement)
  await nextTick()
  restoreFocus(place)
  void speak(t('own.move.place', [name, at + 1, all]))
}
