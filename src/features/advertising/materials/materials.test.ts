/*
 * Tests the page of the material library as a picker opened by `pickMaterials`, as a page of its
 * own, and during uploads. The tests open the app with a prepared library, act through taps and
 * typed text, and check what is shown, returned or requested. Replies that are held back, lost or
 * refused put the server's answers in a chosen order relative to the user's actions. The shared
 * pictures have ids from 101 and the videos from 201, so picture n has the id 100 + n.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import type { Answers } from '../../../../stand-in/answer'
import { pickMaterials } from '@/shared/materials/pickMaterials'
import { tapLimits } from '@/ui/overlay/lastTap'
import { materials } from '../../../../stand-in/records/marketing'

const page = 'managementItem_11/sourceMaterial/sourceMaterial'
// Materials are named by their position in the list: these are "图片1" to "图片30" and "视频1" to "视频7".
const pictures = Array.from({ length: 30 }, (_, n) => materials.make({ source_id: 101 + n }))
const videos = Array.from({ length: 7 }, (_, n) => materials.make({ source_id: 201 + n, source_type: 2 }))
/**
 * The videos come first, but names count within each type: "图片1" is the eighth entry here.
 */
const library = { materials: [...videos, ...pictures] }

describe('choosing materials', () => {
  // Opens another page first, so that the picker has a page to return to, and waits until the
  // pager is visible. The promise of the choice is returned inside an object, because an async
  // function that returned it directly would wait for a choice the test has yet to make.
  async function ask(given: Parameters<typeof pickMaterials>[0], setup: Setup = {}) {
    const app = await openApp('profile/bank/bank', { ...library, ...setup })
    const chosen = pickMaterials(given)
    await app.at(page)
    await app.see('common.jump')
    return { app, chosen: chosen.then(them => them?.map(({ source_id }) => source_id)) }
  }

  it('spans several pages, and returns the materials in the order of the library', async () => {
    // One id is a text and the other isn't in the library. "115" still selects picture 15, while
    // 999 is dropped, so two further taps make a count of 3.
    const { app, chosen } = await ask({ use: 'pictureAd', chosen: ['115', 999] })
    expect(app.isMarked('图片15')).toBe(true) // opens on the page of the first selected picture
    await app.tap('图片24')
    await app.tap('1')
    await app.tap('图片2')
    await app.see('已选素材（3/30）')
    await app.tap('确认(3)')
    // Picture 24 was tapped before picture 2, so this isn't the order of the taps.
    expect(await chosen).toEqual([102, 115, 124])
  })

  // The number is the smallest count that is refused: a picture ad accepts 12 pictures, but not
  // 13.
  it.each([
    ['pictureAd', 13, 'pages.advertisement.selectImgTip1'],
    ['videoAd', 6, 'pages.advertisement.selectVideoTip'],
    ['paymentCode', 2, 'pages.advertisement.selectImgTip'],
  ] as const)('for a %s requires at least one material, and fewer than %i', async (use, many, text) => {
    const { app, chosen } = await ask({ use, chosen: [] })
    const ofKind = use === 'videoAd' ? videos : pictures
    // With nothing selected, confirming shows a request to choose and keeps the picker open.
    await app.tap('common.confirm')
    await app.see('请选择素材')
    await app.tap('common.selectAll')
    // Selecting all covers every page, not only the visible one. The resulting 30 pictures or 7
    // videos exceed each limit in the table.
    await app.tap(`确认(${ofKind.length})`)
    await app.see(text)
    // The second tap clears the selection, so that the loop starts from zero.
    await app.tap('common.selectAll')
    const name = (n: number) => `${use === 'videoAd' ? '视频' : '图片'}${n}`
    for (let n = 1; n <= many; n++) {
      // A page shows 12 materials, so the 13th is the first one on page 2.
      if (n === 13) await app.tap('2')
      await app.tap(name(n))
    }
    await app.tap(`确认(${many})`)
    // The limit applies on confirming, not on selecting. The selection survives the refusal, so
    // deselecting one material is enough to continue.
    await app.see(text)
    await app.tap(name(many))
    await app.tap(many === 2 ? '确认(1)' : `确认(${many - 1})`)
    expect(await chosen).toEqual(ofKind.slice(0, many - 1).map(({ source_id }) => source_id))
  })

  it('for a push allows another picture once the first is deselected', async () => {
    // Id 130 is picture 30, on the last of three pages, and the picker opens there.
    const { app, chosen } = await ask({ use: 'push', chosen: [130] })
    expect(app.isMarked('图片30')).toBe(true)
    await app.tap('1')
    // A push takes a single picture. While one is selected the others can't be tapped, even on
    // another page, so the test goes back to page 3 to deselect it.
    expect(app.canTap('图片1')).toBe(false)
    await app.tap('3')
    await app.tap('图片30')
    await app.tap('1')
    await app.tap('图片1')
    await app.tap('确认(1)')
    expect(await chosen).toEqual([101])
  })

  it('for a push ignores a picture that has left the library', async () => {
    // An id without a material must not use up the single place, or no picture could be chosen.
    const { app } = await ask({ use: 'push', chosen: [999] })
    expect(app.canTap('图片1')).toBe(true)
  })
})

describe('the library', () => {
  it('shows pictures and videos in pages, and opens a viewer with the pictures of all pages', async () => {
    const app = await openApp(page, library)
    await app.see('7个素材')
    await app.tap('common.image')
    await app.see('30个素材')
    // "2.5" leads to page 2, which begins with picture 13. "0" and "4" lie outside the three pages
    // and leave page 2 open. "3" then shows that the field still works after the refused entries.
    for (const [typed, shown] of [
      ['2.5', '图片13'],
      ['0', '图片13'],
      ['4', '图片13'],
      ['3', '图片25'],
    ] as const) {
      await app.fill('common.jump', typed)
      await app.press('Enter')
      expect(app.canTap(shown), typed).toBe(true)
    }
    await app.tap('common.image')
    await app.tap('图片26')
    const strip = () => document.querySelector<HTMLElement>('.pictures-strip')
    await expect.poll(() => strip()?.children.length).toBe(30)
    // Each picture is as wide as the strip, so the scroll offset divided by the width is a
    // position counted from 0: 25 for picture 26.
    await expect.poll(() => Math.round(strip()!.scrollLeft / strip()!.clientWidth)).toBe(25) // the one that was tapped
    strip()!.click()
  })

  it('shows a placeholder for a video that has only sound', async () => {
    // Makes every video report a width of 0, as one without a picture track does. The getter is
    // replaced on the prototype, so it has to be restored for later tests.
    const width = vi.spyOn(HTMLVideoElement.prototype, 'videoWidth', 'get').mockReturnValue(0)
    await openApp(page, { materials: [{ ...videos[0]!, source_path: '/pictures/material/1.webm' }] })
    await expect.poll(() => document.querySelectorAll('.material .lucide-image-off').length).toBe(1)
    width.mockRestore()
  })

  it('retries the preview of a video at growing intervals', async () => {
    const tries: number[] = []
    // Rejects every attempt to take a frame and notes its time, so the intervals can be measured.
    const take = vi.spyOn(window, 'createImageBitmap').mockImplementation(() => {
      tries.push(performance.now())
      return Promise.reject(new DOMException('no picture', 'InvalidStateError'))
    })
    await openApp(page, { materials: [{ ...videos[0]!, source_path: '/pictures/material/1.webm' }] })
    // A short constant interval would never exceed 350 ms. With fewer than two tries the
    // difference is NaN, which fails the comparison and only keeps the poll going.
    await expect.poll(() => tries.at(-1)! - tries.at(-2)!).toBeGreaterThan(350)
    take.mockRestore()
  })

  it('replaces videos by their first frame, so that they stop loading, and plays the one that is tapped', async () => {
    const app = await openApp(page, {
      materials: videos.map(video => ({ ...video, source_path: '/pictures/material/1.webm' })),
    })
    const stills = () => [...document.querySelectorAll<HTMLCanvasElement>('.material canvas')]
    // The video elements must be gone before the stills are counted, because each one is replaced
    // by its canvas.
    await expect.poll(() => document.querySelectorAll('.material video').length).toBe(0)
    expect(stills()).toHaveLength(7)
    // An untouched canvas is transparent, so an alpha value of 255 proves that a frame was drawn.
    expect(stills().every(still => still.getContext('2d')!.getImageData(9, 9, 1, 1).data[3] === 255)).toBe(true)
    await app.tap('视频2')
    await expect.poll(() => document.querySelector('video')?.src).toMatch('/pictures/material/1.webm')
    await app.press('Escape')
    await expect.poll(() => document.querySelector('video')).toBeNull()
  })

  it('reloads a failed picture when pulled to refresh', async () => {
    const app = await openApp(page, {
      materials: [materials.make({ source_id: 1 }), { ...videos[0]!, source_type: 3 }],
    })
    await app.tap('common.image')
    await app.see('1个素材') // other types are left out
    const picture = () => document.querySelector<HTMLImageElement>('.material img')
    expect(picture()!.src).toMatch('/pictures/material/1.svg')
    // Simulates the failure with an event, since the file itself can be loaded. The page then
    // removes the image until the list is refreshed.
    picture()!.dispatchEvent(new Event('error'))
    await expect.poll(picture).toBeNull()
    await app.drag()
    await expect.poll(picture).not.toBeNull()
  })

  it('ignores a tap on a picture that has just moved to where another was', async () => {
    const app = await openApp(page, { materials: pictures.slice(0, 3) })
    await app.tap('common.image')
    await app.tap('common.edit')
    await app.see('common.delete')
    await app.tap('图片2')
    await app.tap('删除(1)')
    // Holds back the reloaded list, so the deletion is confirmed while the old pictures are still
    // in place.
    const late = app.hold('/nomall/source/index')
    await app.tap('common.confirm')
    await app.see('tips.deleteSuccess')
    tapLimits.unseen = 60_000 // ms for which a picture that has just moved ignores taps
    // Resets the limit even if an expectation fails, because the other tests share this object.
    onTestFinished(() => void (tapLimits.unseen = NaN))
    late.reply()
    await app.see('2个素材')
    for (const name of ['图片1', '图片2']) await app.tap(name)
    // Picture 1 stayed in its place and accepts the tap. The former picture 3 moved up and is now
    // "图片2", so its tap is ignored until the limit is lifted.
    expect([app.isMarked('图片1'), app.isMarked('图片2')]).toEqual([true, false])
    tapLimits.unseen = NaN
    await app.tap('图片2')
    expect(app.isMarked('图片2')).toBe(true)
  })

  it('deletes selected materials of several pages, and shows page 1 once page 2 is empty', async () => {
    // Thirteen pictures are one more than fit on a page. Deleting numbers 2 and 13 empties page 2
    // and leaves 11 on page 1.
    const app = await openApp(page, { materials: pictures.slice(0, 13) })
    await app.tap('common.image')
    await app.tap('common.edit')
    await app.see('common.delete')
    await app.tap('图片2')
    await app.tap('2')
    await app.tap('图片13')
    await app.tap('删除(2)')
    await app.see('是否删除选中的素材（2）？')
    const late = app.hold('/nomall/source/index')
    await app.tap('common.confirm')
    await app.see('tips.deleteSuccess')
    // The selection is cleared as soon as the deletion succeeds, without waiting for the new list.
    // Otherwise the deleted ids could be sent again.
    expect(app.shows('删除(2)')).toBe(false)
    late.reply()
    expect(app.sent('/nomall/source/source_del')).toMatchObject({ source_id: '102,113' })
    await app.see('共1页')
    expect(app.canTap('图片1')).toBe(true)
    await app.tap('common.delete') // nothing is selected
    // Still one request: tapping delete with an empty selection sends nothing.
    expect(app.requests('/nomall/source/source_del')).toHaveLength(1)
  })

  it('shows only the kinds that the user may upload', async () => {
    const phone = { pickPictures: async () => [new File(['x'], 'a.png')] }
    const app = await openApp(page, { ...library, phone, ...withRights(45, 46) }) // the page, and uploading pictures
    await app.see('30个素材')
    // With only one kind left there are no tabs to choose from, and the pictures appear without a
    // tap.
    expect([app.shows('common.image'), app.shows('pages.advertisement.video')]).toEqual([true, false])
    await app.tap('components.upload.img')
    await app.tap('pages.advertisement.selectFromAlbum')
    await app.see('31个素材')
    // The right to open the page isn't enough: without a kind to upload, the user gets a message
    // and is taken to the start page.
    const other = await openApp(page, { ...library, ...withRights(45) })
    await other.see('pages.login.noPermissionsSet')
    await other.tap('common.confirm')
    await other.at('pages/index/index')
  })
})

describe('an upload', () => {
  // An upload first stores each file, then adds the paths of all files to the library.
  const stored = '/nomall/wx/uploads'
  const entered = '/nomall/source/source_create'
  // Derives the type from the name: ".mp4" is a video and anything else a PNG picture. The size in
  // bytes allows tests exactly at a limit.
  const aFile = (name: string, size = 1) =>
    new File([new Uint8Array(size)], name, { type: name.endsWith('.mp4') ? 'video/mp4' : 'image/png' })
  /** Opens the library. `pick` then chooses `files` and `unfit`. The phone can't read those in `unfit`. */
  async function open(files: readonly File[], replies: Answers = {}, unfit: readonly File[] = []) {
    // By default the path of a stored file is its name with a slash, so the `url` sent later shows
    // which files were added and in what order. `replies` comes last and can override this.
    const app = await openApp(page, {
      materials: [],
      replies: { [stored]: ({ file }) => ({ state: 1, data: { list: `/${file!.name}` } }), ...replies },
      phone: {
        // The total includes the unreadable files, which are then reported one by one. Only the
        // readable ones are returned.
        pickPictures: async ({ from, onChosen, onUnfit }) => {
          if (from === 'camera') return []
          onChosen(files.length + unfit.length)
          unfit.forEach(onUnfit)
          return files
        },
        pickVideo: async () => files[0],
      },
    })
    await app.tap('common.image')
    return app
  }
  async function pick(app: Awaited<ReturnType<typeof open>>) {
    await app.tap('components.upload.img')
    await app.tap('pages.advertisement.selectFromAlbum')
  }
  const three = ['a.png', 'b.png', 'c.png'].map(name => aFile(name))
  // A function rather than a shared promise, because a promise rejected before anyone handles it
  // would be reported as an error.
  const lost = () => Promise.reject(new TypeError('connection lost'))

  it('adds the stored files in the chosen order, even if the user has left the page', async () => {
    let store = (_: object) => {}
    // The uploads of a.png and c.png wait for this promise until the test calls `store`, which
    // leaves time to go back first.
    const late = new Promise<object>(resolve => (store = resolve))
    const app = await open(three, {
      async [stored]({ file }) {
        if (file!.name === 'b.png') return lost()
        await late
        // Delays a.png by a frame, so c.png is stored first. The expected `url` still begins with
        // a.png, so the order can't come from the arrival of the replies.
        if (file!.name === 'a.png') await new Promise(requestAnimationFrame) // the first one arrives last
        return { state: 1, data: { list: `/${file!.name}` } }
      },
    })
    // Collected instead of awaited, because the test has to go on while the upload is still
    // running.
    const steps = [pick(app)]
    await app.see('上传图片0%')
    expect(app.canTap('components.upload.img')).toBe(false)
    steps.push(app.back())
    await app.at('pages/index/index')
    store({})
    await app.see('上传成功2/3')
    await Promise.all(steps)
    expect(app.sent(entered)).toMatchObject({ type: '1', agent_id: '7', url: '/a.png,/c.png' })
  })

  it('after a lost reply, adds only the files that the library lacks', async () => {
    // `lacking` is the path that the first request fails to add, and `again` lists the `url` of
    // each request. If only b.png is lacking, the second request contains it alone. If nothing is
    // lacking, there is no second request.
    for (const [lacking, again] of [
      ['/b.png', ['/a.png,/b.png,/c.png', '/b.png']],
      ['', ['/a.png,/b.png,/c.png']],
    ] as const) {
      let tries = 0
      const app = await open(three, {
        [entered]: ({ world, fields }) => {
          for (const path of fields.url!.split(','))
            if (tries || path !== lacking) world.materials.push(materials.make({ source_path: path }))
          // The first request changes the library but loses its reply. A later one adds every path
          // it gets and succeeds, so a path sent twice would appear as a fourth material below.
          return tries++ ? { state: 1 } : lost()
        },
      })
      await pick(app)
      await app.see('上传成功3/3')
      expect(app.requests(entered).map(({ fields }) => fields.url)).toEqual(again)
      await app.see('3个素材')
    }
  })

  it('after a lost reply, adds nothing until the library has loaded', async () => {
    // Counts how often the list is requested. The second request fails, so the upload can't yet
    // know what was added. It has to ask again instead of sending the paths a second time.
    let looks = 0
    const app = await open(three, {
      [entered]({ world, fields }) {
        for (const path of fields.url!.split(',')) world.materials.push(materials.make({ source_path: path }))
        return lost()
      },
      '/nomall/source/index': ({ world }) =>
        ++looks === 2 ? { state: 0 } : { state: 1, data: { list: [pictures[0]!, ...world.materials] } },
    })
    await pick(app)
    await app.see('上传成功3/3')
    expect(app.requests(entered)).toHaveLength(1)
  })

  it('can be retried for failed files, even after the page was left', async () => {
    // While this is true only b.png can be stored, which leaves a.png and c.png to retry.
    let isOffline = true
    const app = await open(three, {
      [stored]: ({ file }) =>
        isOffline && file!.name !== 'b.png' ? lost() : { state: 1, data: { list: `/${file!.name}` } },
    })
    await pick(app)
    await app.see('上传成功1/3')
    expect(app.sent(entered)).toMatchObject({ url: '/b.png' })
    // Leaves the library and opens it anew, so the failed files must be kept somewhere that
    // outlasts the page.
    await app.relaunch('pages/index/index')
    await app.relaunch(page)
    isOffline = false
    await app.tap('重试上传(2)')
    // Counts only the two retried files, not the three chosen at first.
    await app.see('上传成功2/2')
    expect(app.sent(entered)).toMatchObject({ url: '/a.png,/c.png' })
    expect(app.canTap('components.upload.video')).toBe(true)
  })

  it('stores no file twice if adding the files to the library has failed', async () => {
    const app = await open(three)
    // Refuses the first request to add the paths, after all three files have been stored.
    app.hold(entered).reply({ state: 0, msg: 'Busy' })
    await pick(app)
    await app.see('Busy')
    await app.tap('重试上传(3)')
    await app.see('上传成功3/3')
    // Three storing requests for two attempts: the retry reuses the stored paths and repeats only
    // the last step.
    expect([app.requests(stored).length, app.world.materials.length]).toEqual([3, 3])
  })

  it('can be cancelled after a failure', async () => {
    const app = await open(three, { [stored]: lost })
    await pick(app)
    await app.see('own.request.failed')
    // Cancelling gives up the failed files and makes the upload button available again.
    await app.tap('common.cancel')
    expect(app.canTap('components.upload.img')).toBe(true)
  })

  it('reports a failure if no file was stored', async () => {
    // Covers two forms of failure: a reply that is plain text for a.png, and a `state` of 0 for
    // the others.
    const app = await open(three, { [stored]: ({ file }) => (file!.name === 'a.png' ? 'too large' : { state: 0 }) })
    await pick(app)
    await app.see('tips.operateError')
    // Without a stored path there is nothing to add, so the second step is skipped altogether.
    expect(app.requests(entered)).toEqual([])
    expect(app.canTap('重试上传(3)')).toBe(true)
  })

  it('names files that are too large or unreadable, and uploads the other files', async () => {
    // The size is 10 * 1024 * 1024 + 1, one byte over the limit. The HEIC file is passed as
    // unreadable, so the phone reports it and never returns it.
    const app = await open([three[0]!, aFile('b.gif', 10_485_761), three[2]!], {}, [aFile('IMG_1.HEIC')])
    await pick(app)
    await app.see('IMG_1.HEIC：文件无法处理，请选择其他文件')
    await app.see('b.gif：图片大小不能超过10M')
    await expect.poll(() => app.sent(entered)).toMatchObject({ url: '/a.png,/c.png' })
  })

  it('refuses a video of more than 50 MB', async () => {
    // One byte more than 50 * 1024 * 1024.
    const other = await open([aFile('a.mp4', 52_428_801)])
    await other.tap('pages.advertisement.video')
    await other.tap('components.upload.video')
    await other.see('a.mp4：视频不可超过50M')
    // The size is checked before anything is sent.
    expect(other.requests(stored)).toEqual([])
  })

  it('accepts a video of exactly 50 MB', async () => {
    // Exactly 50 * 1024 * 1024 bytes, so the limit itself is still accepted.
    const app = await open([aFile('a.mp4', 52_428_800)])
    await app.tap('pages.advertisement.video')
    await app.tap('components.upload.video')
    await app.see('上传成功1/1')
    expect(app.sent(entered)).toMatchObject({ type: '2', url: '/a.mp4' })
  })
})
