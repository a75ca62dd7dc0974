import { createApp } from 'vue'
import { addOverlay } from '@/navigation/pageStack'

/** Shows pictures over the whole screen, by their addresses, beginning with one of them. */
export async function showPictures(pictures: readonly string[], start = 0): Promise<void> {
  const { default: PicturesView } = await import('./PicturesView.vue')
  const place = document.body.appendChild(Object.assign(document.createElement('div'), { className: 'mask' }))
  const close = () => {
    endOverlay()
    view.unmount()
    place.remove()
  }
  const view = createApp(PicturesView, { pictures, start, onClose: close })
  const endOverlay = addOverlay(close)
  view.mount(place)
}
