import { loadOrToast } from '../lazy'
import { showOver } from './showOver'

/** Shows the pictures at these addresses full-screen, beginning at index `start`. */
export async function showPictures(pictures: readonly string[], start = 0): Promise<void> {
  const View = await loadOrToast(() => import('./PicturesView.vue'))
  if (View) showOver(View, { pictures, start })
}

/** Plays a video full-screen. */
export async function showVideo(video: string): Promise<void> {
  const Popup = await loadOrToast(() => import('./VideoPopup.vue'))
  if (Popup) showOver(Popup, { video })
}
