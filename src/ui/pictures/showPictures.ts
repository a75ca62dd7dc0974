import { showOver } from './showOver'

/** Shows pictures over the whole screen, by their addresses, beginning with one of them. */
export async function showPictures(pictures: readonly string[], start = 0): Promise<void> {
  showOver((await import('./PicturesView.vue')).default, { pictures, start })
}

/** Plays a video over the whole screen, by its address. */
export async function showVideo(video: string): Promise<void> {
  showOver((await import('./VideoPopup.vue')).default, { video })
}
