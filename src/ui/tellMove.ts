import { nextTick } from 'vue'
import { t } from '@/language'
import { goOnAt, placeInPage } from '@/navigation/focus'
import { speak } from './speak'

/**
 * For a button that moves what it belongs to, and loses the focus with that: gives it back, and says where that stands now. At
 * either end the button hides, and the one beside it takes over.
 */
export async function tellMove(event: Event, name: string, at: number, all: number): Promise<void> {
  const place = placeInPage(event.currentTarget as HTMLElement)
  await nextTick()
  goOnAt(place)
  void speak(t('own.move.place', [name, at + 1, all]))
}
