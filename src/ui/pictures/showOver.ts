import { createApp, type Component } from 'vue'
import { addOverlay } from '@/navigation/overlays'

/** Shows a view full-screen until it emits `close` or the user steps back. */
export function showOver(view: Component, given: object): void {
  const place = document.body.appendChild(Object.assign(document.createElement('div'), { className: 'mask' }))
  const close = () => {
    endOverlay()
    shown.unmount()
    place.remove()
  }
  const shown = createApp(view, { ...given, onClose: close })
  const endOverlay = addOverlay(close)
  shown.mount(place)
}
