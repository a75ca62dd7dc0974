import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'

let reader: Promise<BarcodeDetector> | undefined
let cache: RequestCache = 'default'

async function fetchReader(): Promise<BarcodeDetector> {
  const file = await fetch(wasm, { cache })
  await prepareZXingModule({ overrides: { wasmBinary: await file.arrayBuffer() }, fireImmediately: true })
  return new BarcodeDetector()
}

/** What reads codes. Rejects when it can't be had; the next call asks for it again, past the browser's cache, which may hold half of it. */
export const codeReader = (): Promise<BarcodeDetector> =>
  (reader ??= fetchReader().catch((error: unknown) => {
    reader = undefined
    cache = 'reload'
    throw error
  }))
