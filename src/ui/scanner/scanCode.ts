import { createApp } from 'vue'
import { addOverlay } from '@/navigation/overlays'
import { phone } from '@/platform/phone'
import { loadOrToast } from '../lazy'

let scanning = false

/**
 * Scans one code. Returns undefined if the user cancels, or while another scan is open. Rejects if the user picks a photo without a
 * code.
 */
export async function scanCode(): Promise<string | undefined> {
  if (scanning) return undefined
  scanning = true
  try {
    return await (phone.scanCode ?? scanHere)()
  } finally {
    scanning = false
  }
}

async function scanHere(): Promise<string | undefined> {
  const ScannerView = await loadOrToast(() => import('./ScannerView.vue'))
  if (!ScannerView) return undefined
  return new Promise((resolve, reject) => {
    const place = document.body.appendChild(document.createElement('div'))
    const close = () => {
      endOverlay()
      view.unmount()
      place.remove()
    }
    const give = (text?: string) => {
      close()
      resolve(text)
    }
    const view = createApp(ScannerView, {
      onRead: give,
      onUnreadable() {
        close()
        reject(new Error('no code in the picture'))
      },
    })
    const endOverlay = addOverlay(give)
    view.mount(place)
  })
}
