import { fetched } from '../lazy'
import { showOver } from './showOver'

/** Shows pictures over the whole screen, by their addresses, beginning with one of them. */
export async function showPictures(pictures: readonly string[], start = 0): Promise<void> {
  const View = await fetched(() => import('./PicturesView.vue'))
  if (View) showOver(View, { pictures, start })
}

/** Plays a video over the whole screen, by its address. */
export async function showVideo(video: string): Promise<void> {
  const Popup = await fetched(() => import('./VideoPopup.vue'))
  if (Popup) showOver(Popup, { video })
}
