import { expect, it, vi } from 'vitest'
import { showPart } from '@kit'
import ScannerView from './ScannerView.vue'

it('shows that the code reader is loading, instead of the camera', async () => {
  const picture = document.createElement('canvas')
  picture.getContext('2d')
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValue(picture.captureStream())
  const { fetch } = window
  let arrive: () => void
  const arrived = new Promise<void>(resolve => (arrive = resolve))
  vi.spyOn(window, 'fetch').mockImplementation((...asked) => arrived.then(() => fetch(...asked)))

  await showPart(ScannerView, {})
  const camera = document.querySelector('video')!
  await expect.poll(() => camera.checkVisibility()).toBe(false)
  expect(document.querySelector('.scanner .status-face')).not.toBeNull()
  arrive!()
  await expect.poll(() => camera.checkVisibility()).toBe(true)
  vi.restoreAllMocks()
})
