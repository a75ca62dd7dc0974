// Reads the QR code on the screen, as a customer's phone or a machine does.
import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'

export async function scanCode(): Promise<string | undefined> {
  const code = document.querySelector<SVGSVGElement>('.qr-code svg')!
  // Each unit of the view box becomes 8 pixels, so a box 29 units wide gives a canvas of 232 by
  // 232.
  const scale = 8
  const size = code.viewBox.baseVal.width * scale
  const pen = new OffscreenCanvas(size, size).getContext('2d')!
  // An unpainted canvas is transparent black, so without this white ground the dark modules would
  // not stand out.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, size, size)
  pen.fillStyle = '#000'
  pen.scale(scale, scale)
  pen.fill(new Path2D(code.querySelector('path')!.getAttribute('d')!))
  prepareZXingModule({ overrides: { locateFile: () => wasm } })
  const [found] = await new BarcodeDetector({ formats: ['qr_code'] }).detect(pen.getImageData(0, 0, size, size))
  return found?.rawValue
}
