import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'

let reader: Promise<BarcodeDetector> | undefined
let cache: RequestCache = 'default'

async function fetchReader(): Promise<BarcodeDetector> {
  const file = await fetch(wasm, { cache })
  await prepareZXingModule({ overrides: { wasmBinary: await file.arrayBuffer() }, fireImmediately: true })
  return new BarcodeDetector()
}

/** Loads the code reader. If that fails, the next call bypasses the browser's cache, which may hold half of the file. */
export const codeReader = (): Promise<BarcodeDetector> =>
  (reader ??= fetchReader().catch((error: unknown) => {
    reader = undefined
    cache = 'reload'
    throw error
  }))
