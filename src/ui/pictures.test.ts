/*
 * Follows a picture through the app in a real browser: chosen, shrunk or refused, uploaded, shown
 * and enlarged, with one more test that saves a QR code. The slot tests put their own picker in
 * place with `usePhone` and hold each upload open until the test calls `answer`, so they can look
 * at the states in between. The picker tests run `pickPicture` and `pickPictures` themselves and
 * replace only the click that would open the file dialog. What the user is told is read from the
 * shared `notice`, and pictures are told apart by their pixel width.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { reactive } from 'vue'
import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { openApp, showPart, swipe } from '@kit'
import { t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { usePhone } from '@/platform/phone'
import { pickPicture, pickPictures } from '@/platform/pickFile'
import { notice } from './notice'
import PictureSlot from './PictureSlot.vue'
import QrSheet from './QrSheet.vue'

/** A picture of noise, which hardly compresses. */
async function aPicture(width: number, type = 'image/jpeg') {
  // Half as high as wide, so `width` must be even: 20 gives 20 × 10 pixels, 3000 gives 3000 ×
  // 1500.
  const canvas = Object.assign(document.createElement('canvas'), { width, height: width / 2 })
  const pen = canvas.getContext('2d')!
  const dots = pen.createImageData(width, width / 2)
  // Fills the first 64 pixels, four bytes each. Every fourth byte is the alpha value and stays
  // 255, so that the noise is opaque.
  for (let at = 0; at < 256; at++) dots.data[at] = at % 4 === 3 ? 255 : (at * 7919) % 256
  // Doubles the filled part with each copy, which is far quicker than a loop over 18 million bytes
  // for a width of 3000. `copyWithin` stops at the end of the array: for a width of 20 there are
  // 800 bytes, so the copy to 512 writes just 288.
  for (let at = 256; at < dots.data.length; at *= 2) dots.data.copyWithin(at, 0, at)
  pen.putImageData(dots, 0, 0)
  const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, type, 1))
  return new File([blob!], 'IMG_1.old.jpeg', { type })
}
/**
 * Looks the image up anew on each call, because the slot may add, remove or replace it between two
 * checks.
 */
const shown = () => document.querySelector<HTMLImageElement>('.picture-slot img')

describe('a picture slot', () => {
  /** Shows a slot as a page would. The test answers its uploads. */
  async function slot(given: object, file?: File) {
    // One resolver for each upload that still waits, oldest first.
    const answers: ((ok: boolean) => void)[] = []
    const sent: File[] = []
    const page = reactive({
      label: 'Licence',
      picture: '',
      async upload(one: File) {
        sent.push(one)
        // The upload stays pending until `answer` is called, which gives a test time to see the
        // slot while it sends.
        const ok = await new Promise<boolean>(resolve => answers.push(resolve))
        if (ok) page.picture = '/stored.png'
        return { ok }
      },
      ...given,
    })
    const part = await showPart(PictureSlot, page)
    const asked: string[] = []
    // Records which source the slot asked for, then hands over the file. A test that needs another
    // picker calls `usePhone` again after `slot`, and the later call wins.
    usePhone({ pickPicture: async ({ from }) => (asked.push(from), file) })
    // `answer` settles the oldest waiting upload and then lets the page update. It needs a waiting
    // upload: with none, `shift` gives undefined and the call throws.
    return { ...part, page, sent, asked, answer: async (ok: boolean) => (answers.shift()!(ok), part.settled()) }
  }

  it('uploads a picture from the album and shows it', async () => {
    const file = await aPicture(20)
    const part = await slot({}, file)
    await part.tap('Licence')
    await part.tap('pages.advertisement.selectFromAlbum')
    expect(document.querySelector('.picture-sending')).not.toBeNull()
    expect([part.asked, part.sent]).toEqual([['album'], [file]])
    await part.answer(true)
    // The slot receives the new address through the reactive `page`, as it would from a real page.
    expect([part.page.picture, document.querySelector('.picture-sending')]).toEqual(['/stored.png', null])
    await expect.poll(() => shown()!.naturalWidth).toBe(20) // the picked file, not a download
  })

  it('shows a failed upload, and retries it by a tap', async () => {
    const part = await slot({}, await aPicture(20))
    await part.tap('Licence')
    await part.tap('pages.advertisement.takePhoto')
    await part.answer(false)
    await part.see('own.pictureSlot.failed')
    expect(shown()).toBeNull()
    const place = document.querySelector<HTMLElement>('.picture-slot')!
    place.style.width = '100px' // so narrow that the text needs more height, as large text does
    // Content that overflows makes `scrollHeight` larger than `clientHeight`, so equal values mean
    // that the box has grown with its text.
    expect(place.scrollHeight).toBe(place.clientHeight)
    await part.tap('own.pictureSlot.failed')
    await part.answer(true)
    await part.miss('own.pictureSlot.failed')
    // Two uploads but a single request to the camera: the retry sends the file again without
    // asking the user for another.
    expect([part.asked, part.sent.length, Boolean(shown())]).toEqual([['camera'], 2, true])
  })

  it('shows the old picture again after a failed upload, and keeps it if the new one is discarded', async () => {
    // The old picture is 30 pixels wide and the new one 20, so the width tells which of them is
    // shown.
    const picture = URL.createObjectURL(await aPicture(30))
    const onRemove = vi.fn()
    const part = await slot({ picture, onRemove }, await aPicture(20))
    await part.tap('更换Licence')
    await part.tap('pages.advertisement.takePhoto')
    await part.answer(false)
    await part.see('own.pictureSlot.failed')
    expect(shown()!.src).toBe(picture)
    // While a failed upload is shown, this button discards that upload. The page's own picture is
    // untouched, so `onRemove` isn't called and the button remains for the old picture.
    await part.tap('删除Licence')
    await part.miss('own.pictureSlot.failed')
    expect([shown()!.src, part.canTap('删除Licence'), onRemove.mock.calls]).toEqual([picture, true, []])
    await part.tap('更换Licence')
    await part.tap('pages.advertisement.takePhoto')
    await part.answer(false)
    await part.tap('own.pictureSlot.failed')
    await part.answer(true)
    await part.miss('own.pictureSlot.failed')
    await expect.poll(() => shown()!.naturalWidth).toBe(20)
    URL.revokeObjectURL(picture)
  })

  it('shows that a large picture is being shrunk', async () => {
    const part = await slot({})
    let end!: (file: File) => void
    // Reports the choice at once but leaves the promise pending, as a picker does while it still
    // works on the file. The test ends that work by calling `end`.
    usePhone({ pickPicture: ({ onChosen }) => (onChosen!(), new Promise(resolve => (end = resolve))) })
    await part.tap('Licence')
    await part.tap('pages.advertisement.takePhoto')
    await part.see('own.pictureSlot.shrinks')
    // Nothing may be sent before the picker has returned its file, yet the slot already counts as
    // busy.
    expect([part.sent, document.querySelector('.picture-slot')!.ariaBusy]).toEqual([[], 'true'])
    end(await aPicture(20))
    await part.miss('own.pictureSlot.shrinks')
    await part.answer(true)
    expect(document.querySelector('.picture-slot')!.ariaBusy).toBe('false')
  })

  it("reports a picture that can't be shrunk, and accepts another one", async () => {
    const part = await slot({})
    const file = await aPicture(20)
    // Functions rather than promises: a promise rejected here, before anything handles it, would
    // be reported as an unhandled rejection and fail the run.
    const tries = [() => Promise.reject(new Error('no room')), () => Promise.resolve(file)]
    usePhone({ pickPicture: ({ onChosen }) => (onChosen!(), tries.shift()!()) })
    const choose = async () => {
      await part.tap('Licence')
      await part.tap('pages.advertisement.selectFromAlbum')
    }
    await choose()
    expect(notice.value).toMatchObject({ kind: 'toast', text: t('own.pickedFile.unfit') })
    // If the slot stayed busy after the failure, the second choice couldn't go through.
    expect(document.querySelector('.picture-slot')!.ariaBusy).toBe('false')
    await choose()
    await part.answer(true)
    expect(part.page.picture).toBe('/stored.png')
  })

  it.each([
    ['image', { picture: '' }, new File(['x'], 'bill.pdf', { type: 'application/pdf' })],
    ['empty', { picture: '' }, new File([], 'a.png', { type: 'image/png' })],
    ['video', { video: true }, new File(['x'], 'a.png', { type: 'image/png' })],
  ] as const)('refuses an unsuitable file with the text `own.pickedFile.%s`', async (fault, given, file) => {
    const part = await slot(given, file)
    // Replaces the phone that `slot` set up, since the video case needs `pickVideo` as well.
    usePhone({ pickPicture: async () => file, pickVideo: async () => file })
    await part.tap('Licence')
    // A video slot goes straight to its picker, so there is no choice between album and camera to
    // tap.
    if (!('video' in given)) await part.tap('pages.advertisement.selectFromAlbum')
    expect(notice.value).toMatchObject({ kind: 'toast', text: t(`own.pickedFile.${fault}`) })
    expect(part.sent).toEqual([])
  })

  it('refuses a file that is too large', async () => {
    // The limit brings its own text, and the notice must show that instead of a general one.
    const large = await slot({ limit: { size: 10, text: 'At most 10 bytes' } }, await aPicture(20))
    await large.tap('Licence')
    await large.tap('pages.advertisement.takePhoto')
    expect(notice.value).toMatchObject({ kind: 'toast', text: 'At most 10 bytes' })
    expect(large.sent).toEqual([])
  })

  it('enlarges its picture until a step back, and has a button to change it', async () => {
    // Opens a second page on top of the first, so that a step back which missed the enlarged
    // picture would leave the licence page and fail the check below.
    const app = await openApp('profile/bank/bank')
    void nav.open('profile/license/license')
    await app.at('profile/license/license')
    const picture = URL.createObjectURL(await aPicture(20))
    const part = await slot({ picture })
    await part.tap('Licence')
    await expect.poll(() => document.querySelector('body > .mask .pictures img')).not.toBeNull()
    history.back()
    await expect.poll(() => document.querySelector('body > .mask')).toBeNull()
    // The step back was used up by the enlarged picture; the page beneath is still the same.
    await app.at('profile/license/license')
    document.querySelector<HTMLElement>('.picture-change')!.click()
    await part.see('pages.advertisement.takePhoto')
    URL.revokeObjectURL(picture)
  })

  it('lets the user browse and zoom the pictures in `among`', async () => {
    const among = [await aPicture(20), await aPicture(30)].map(file => URL.createObjectURL(file))
    const part = await slot({ picture: among[1], among })
    await part.tap('Licence')
    const strip = () => document.querySelector('body > .mask .pictures-strip')
    await expect.poll(() => strip()?.children.length).toBe(2)
    // The slot shows `among[1]`, so the strip begins one full width to the right, at the second
    // picture.
    expect(strip()!.scrollLeft).toBe(strip()!.clientWidth)
    for (const [key, picture] of [
      ['ArrowLeft', 0],
      ['ArrowRight', 1],
    ] as const) {
      await part.press(key)
      expect(strip()!.scrollLeft).toBe(strip()!.clientWidth * picture)
    }
    const larger = strip()!.children[1]!
    // Two fingers move apart from 120 to 240 pixels, which doubles the picture.
    await swipe(
      () => larger,
      [
        { from: { y: -60 }, by: { y: -60 } },
        { from: { y: 60 }, by: { y: 60 } },
      ],
    )
    expect(larger.scrollWidth / larger.clientWidth).toBeCloseTo(2)
    // At double size the picture is two heights tall with one in view. Zooming about the middle
    // leaves half a height hidden above, hence 0.5.
    expect(larger.scrollTop / larger.clientHeight).toBeCloseTo(0.5)
    // A drag on a zoomed picture first moves the picture itself. It reaches its left edge here,
    // and the strip must not turn to the previous picture in the same gesture.
    await swipe(() => larger, [{ by: { x: 300 } }], { stop: 50 })
    await expect.poll(() => larger.scrollLeft).toBe(0)
    expect(strip()!.scrollLeft).toBe(strip()!.clientWidth)
    // Now that the picture is already at its left edge, the same drag moves the strip to the first
    // picture.
    await swipe(() => larger, [{ by: { x: 300 } }])
    await expect.poll(() => strip()!.scrollLeft).toBe(0)
    // Dragging the mouse 200 pixels to the left brings the second picture back.
    await userEvent.dragAndDrop(strip()!, strip()!, {
      sourcePosition: { x: 300, y: 400 },
      targetPosition: { x: 100, y: 400 },
    })
    await expect.poll(() => strip()!.scrollLeft).toBe(strip()!.clientWidth)
    strip()!.querySelector('img')!.click()
    await expect.poll(strip).toBeNull()
    among.forEach(URL.revokeObjectURL)
  })

  it('closes an enlarged picture by a key while the mouse drags it', async () => {
    const picture = URL.createObjectURL(await aPicture(20))
    const part = await slot({ picture })
    await part.tap('Licence')
    const strip = () => document.querySelector('.pictures-strip')
    await expect.poll(strip).not.toBeNull()
    // Once the strip has gone, events go to `window`, where a drag's remaining listeners could
    // still hear them. `buttons` is 1 while the main button is held and 0 after its release.
    const send = (type: string, clientX: number, buttons: number) =>
      (strip() ?? window).dispatchEvent(
        new PointerEvent(type, { pointerType: 'mouse', bubbles: true, clientX, buttons }),
      )
    send('pointerdown', 300, 1)
    send('pointermove', 100, 1)
    await part.press('Escape')
    await expect.poll(strip).toBeNull()
    // The release arrives after the strip has been removed. A listener that still relied on the
    // strip would throw here.
    send('pointerup', 100, 0)
    URL.revokeObjectURL(picture)
  })
})

describe("the browser's picture picker", () => {
  afterEach(() => vi.restoreAllMocks())
  /** Replaces the browser's file dialog, which no test can reach. */
  const choose = (...files: File[]) =>
    vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
      // A `FileList` has no constructor; a `DataTransfer` is the way to build one in a script.
      const data = new DataTransfer()
      files.forEach(file => data.items.add(file))
      this.files = data.files
      // Setting `files` from a script fires no event, so the picker would wait forever without
      // this one. No files stands for a cancelled dialog.
      this.dispatchEvent(new Event(files.length ? 'change' : 'cancel'))
    })

  it('shrinks a large photo and leaves a small one unchanged', async () => {
    const [photo, small] = [await aPicture(3000), await aPicture(100)]
    choose(photo)
    const sent = (await pickPicture({ from: 'camera' }))!
    expect(sent.size).toBeLessThan(photo.size)
    // Only the last extension is replaced, so `.old` stays in the name. The width falls from 3000
    // to 1920.
    expect([sent.name, (await createImageBitmap(sent)).width]).toEqual(['IMG_1.old.jpg', 1920])
    vi.restoreAllMocks()
    choose(small)
    // `toBe` demands the very same `File` object, not an equal copy.
    expect(await pickPicture({ from: 'album' })).toBe(small)
  })

  it.each([100, 300_000])("refuses a file of %i bytes that the browser can't display", async size => {
    choose(new File([new Uint8Array(size)], 'IMG_1.HEIC', { type: 'image/heic' }))
    await expect(pickPicture({ from: 'album' })).rejects.toThrow()
  })

  it('converts a picture to JPEG if only some browsers display its format', async () => {
    const photo = await aPicture(100)
    choose(new File([photo], 'IMG_1.HEIC', { type: 'image/heic' })) // contains a JPEG, which this browser can display
    const sent = (await pickPicture({ from: 'album' }))!
    expect([sent.name, sent.type, (await createImageBitmap(sent)).width]).toEqual(['IMG_1.jpg', 'image/jpeg', 100])
  })

  it("returns several pictures, and reports how many were chosen and which can't be displayed", async () => {
    const files = [await aPicture(100), await aPicture(3000)]
    const unfit = new File(['x'], 'IMG_1.HEIC', { type: 'image/heic' })
    choose(files[0]!, unfit, files[1]!)
    const [onChosen, onUnfit] = [vi.fn(), vi.fn()]
    const sent = await pickPictures({ from: 'album', maxBytes: 1_000_000, onChosen, onUnfit })
    // The unfit file is left out, so the results line up with `files`: the first is no smaller
    // than its original, the second has been shrunk.
    expect(sent.map(({ size }, at) => size < files[at]!.size)).toEqual([false, true])
    // The count comes in a single call and includes the file that turns out to be unfit.
    expect([onChosen.mock.calls, onUnfit.mock.calls]).toEqual([[[3]], [[unfit]]])
  })

  it('returns nothing if the user cancels', async () => {
    choose()
    expect(await pickPicture({ from: 'album' })).toBeUndefined()
    // A cancelled choice must not leave its file input behind in the document.
    expect(document.querySelector('[type=file]')).toBeNull()
  })
})

it('saves a QR code as a picture that can be scanned', async () => {
  // This spy still calls the real method; it is there to catch the picture's `Blob`, which is
  // scanned below.
  const save = vi.spyOn(URL, 'createObjectURL')
  const download = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => undefined)
  const part = await showPart(QrSheet, { show: true, text: 'TAKE-12345-取货', caption: 'SN：12345' })
  await part.see('SN：12345')
  await part.tap('pages.market.saveToLoacl')
  await expect.poll(() => part.heard).toEqual([['saved']])
  // The full-width colon of the caption becomes a hyphen in the file name.
  expect((download.mock.contexts[0] as HTMLAnchorElement).download).toBe('SN-12345.png')
  // Has the decoder load its WebAssembly file from the test's own bundle instead of the library's
  // default location.
  prepareZXingModule({ overrides: { locateFile: () => wasm } })
  const codes = await new BarcodeDetector({ formats: ['qr_code'] }).detect(save.mock.calls[0]![0] as Blob)
  // The Chinese characters show that the text survives beyond ASCII.
  expect(codes.map(code => code.rawValue)).toEqual(['TAKE-12345-取货'])
  // Needed here because the `afterEach` above belongs to the other `describe`.
  vi.restoreAllMocks()
})
