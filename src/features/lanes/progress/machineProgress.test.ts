import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { nav } from '@/navigation/pageStack'
import { hasUnsaved } from '@/navigation/unsaved'
import { aMachine } from '../../../../stand-in/records/machines'
import { progressOf } from './useMachineProgress'

const upload = '/new_admin/machine/progress_upload'
const save = '/new_admin/machine/progress_save'
const list = '/new_admin/machine/progress_list'

const file = (name: string, size = 10) =>
  new File([new Uint8Array(size)], name, { type: name.endsWith('.mp4') ? 'video/mp4' : 'image/gif' })
const open = (machine_progress: string, setup: Setup = {}) =>
  openApp('/managementItem_5/machineFollow/follow?machine_code=A7', {
    machines: [aMachine({ machine_code: 'A7', machine_progress })],
    ...setup,
  })
type App = Awaited<ReturnType<typeof open>>
const add = async (app: App, place: string) => {
  await app.tap(place)
  await app.tap('pages.advertisement.selectFromAlbum')
}
const remove = async (app: App, place: string) => {
  await app.tap(`删除${place}`)
  await app.see('是否要删除')
  await app.tap('common.confirm')
}

describe('the stored list of files', () => {
  it('fills ten slots for pictures, and one for the last video', () => {
    const paths = Array.from({ length: 12 }, (_, n) => `/${n}.png`)
    expect(progressOf(['/a.MP4', ...paths, '/b.mov'])).toEqual({ pictures: paths.slice(0, 10), video: '/b.mov' })
    expect(progressOf(['', '/a.mp4.jpg'])).toMatchObject({
      pictures: ['', '/a.mp4.jpg', ...Array<string>(8).fill('')],
      video: '',
    })
  })
})

describe('a removal', () => {
  it('is saved once the user confirms it', async () => {
    const app = await open('/1.png,/2.png,/film.mp4')
    await app.tap('删除进度图片1')
    await app.see('是否要删除')
    await app.tap('common.cancel')
    expect(app.sent(save)).toBeUndefined()
    await remove(app, '进度图片1')
    await expect.poll(() => app.sent(save)?.machine_progress).toBe(',/2.png,,,,,,,,,/film.mp4')
    await expect.poll(() => app.canTap('删除进度图片1')).toBe(false)
    expect(hasUnsaved()).toBe(false)
  })
  it.each<[reply: string, answer: (late: ReturnType<App['hold']>) => void]>([
    ['a success', late => late.reply({ state: 1 })],
    ['lost', late => late.lose()],
  ])(
    'of the last picture allows the next upload although the server refuses to list none (reply: %s)',
    async (_, end) => {
      let stored = '/1.png'
      const app = await open('', {
        phone: { pickPicture: async () => file('2.gif') },
        replies: { [list]: () => (stored ? { state: 1, data: { list: [stored] } } : { state: 0 }) },
      })
      const late = app.hold(save)
      await remove(app, '进度图片1')
      await expect.poll(() => app.sent(save)).toBeDefined()
      stored = ''
      end(late)
      // After a lost reply, the picture shows again until the list has loaded.
      await expect.poll(() => app.canTap('进度图片1') && !app.element('删除进度图片1')).toBe(true)
      await add(app, '进度图片1')
      await expect.poll(() => app.sent(save)?.machine_progress).toMatch(/^\/[^,]+,,,,,,,,,,$/)
    },
  )
  it.each<[how: string, says: string, fail: (late: ReturnType<App['hold']>) => void]>([
    ['refused', 'Busy', late => late.reply({ state: 0, msg: 'Busy' })],
    ['lost', 'own.request.wasLost', late => late.lose()],
  ])('leaves the picture in place if it was %s', async (_, says, fail) => {
    const app = await open('/1.png,/2.png')
    const late = app.hold(save)
    await remove(app, '进度图片1')
    fail(late)
    await app.see(says)
    await remove(app, '进度图片1')
    await expect.poll(() => app.world.machines[0]!.machine_progress).toBe(',/2.png,,,,,,,,,')
  })
  it('leaves the other pictures in their slots even if the server lists no empty ones', async () => {
    const app = await open('/1.png,/2.png,/3.png', {
      replies: {
        [list]: ({ world }) => {
          const stored = world.machines[0]!.machine_progress.split(',')
          return { state: 1, data: { list: stored.filter(Boolean) } }
        },
      },
    })
    await remove(app, '进度图片1')
    await expect.poll(() => app.canTap('删除进度图片1')).toBe(false)
    await remove(app, '进度图片2')
    await expect.poll(() => app.world.machines[0]!.machine_progress.split(',').filter(Boolean)).toEqual(['/3.png'])
  })
  it('of the last picture, if refused, is not made by the next upload when the server refuses to list the files', async () => {
    const app = await open('/1.png', { phone: { pickPicture: async () => file('2.gif') } })
    const late = app.hold(save)
    await remove(app, '进度图片1')
    late.reply({ state: 0, msg: 'Busy' })
    await app.see('Busy')
    const refused = app.hold(list)
    await add(app, '进度图片2')
    refused.reply({ state: 0 })
    await app.see('own.pictureSlot.failed')
    expect(app.requests(save)).toHaveLength(1)
    expect(app.canTap('删除进度图片1')).toBe(true)
  })
  it("doesn't delete a picture that a colleague has put there meanwhile", async () => {
    const app = await open('/1.png')
    await expect.poll(() => app.canTap('删除进度图片1')).toBe(true)
    app.world.machines[0]!.machine_progress = '/hers.png'
    await app.tap('删除进度图片1')
    await app.see('own.request.changed')
    expect(app.sent(save)).toBeUndefined()
  })
})

it('saves a second picture only after the first, and then sends both', async () => {
  const app = await open('', { phone: { pickPicture: async () => file('1.gif') } })
  const first = app.hold(save)
  await add(app, '进度图片1')
  await add(app, '进度图片2')
  expect(app.requests(save)).toHaveLength(1)
  app.world.machines[0]!.machine_progress = app.sent(save)!.machine_progress!
  first.reply({ state: 1 })
  await expect.poll(() => app.requests(save).length).toBe(2)
  expect(app.sent(save)!.machine_progress!.split(',').filter(Boolean)).toHaveLength(2)
})

describe('a save keeps what was stored meanwhile', () => {
  it('by an earlier visit to the page', async () => {
    const app = await open('/1.png', { phone: { pickPicture: async () => file('2.gif') } })
    const first = await app.comeBackDuring(save, () => add(app, '进度图片2'))
    await add(app, '进度图片3')
    app.world.machines[0]!.machine_progress = '/1.png,/2.gif'
    first.reply({ state: 1 })
    await expect.poll(() => app.sent(save)?.machine_progress).toMatch(/^\/1\.png,\/2\.gif,\/[^,]+,,/)
  })
  it('by a colleague, who has also removed a picture', async () => {
    const app = await open('/1.png,/2.png,/3.png', { phone: { pickPicture: async () => file('5.gif') } })
    await app.see('进度图片5')
    app.world.machines[0]!.machine_progress = '/1.png,/3.png,/4.png,/film.mp4'
    await add(app, '进度图片5')
    await expect
      .poll(() => app.sent(save)?.machine_progress)
      .toMatch(/^\/1\.png,\/4\.png,\/3\.png,,\/[^,]+,,,,,,\/film\.mp4$/)
  })
  it('by a colleague in the last free slot, but still saves the video that comes next', async () => {
    const nine = Array.from({ length: 9 }, (_, n) => `/${n}.png`).join()
    const app = await open(nine, {
      phone: { pickPicture: async () => file('mine.gif'), pickVideo: async () => file('film.mp4') },
    })
    await expect.poll(() => app.canTap('进度图片10')).toBe(true)
    app.world.machines[0]!.machine_progress = `${nine},/hers.png`
    const late = app.hold(list)
    await add(app, '进度图片10')
    await app.tap('进度视频')
    late.reply()
    await expect.poll(() => app.sent(save)?.machine_progress).toMatch(/,\/hers\.png,[^,]+\.mp4$/)
  })
  it('by a colleague in the last free slot, and tells the user that there is no room', async () => {
    const nine = Array.from({ length: 9 }, (_, n) => `/${n}.png`).join()
    const app = await open(nine, { phone: { pickPicture: async () => file('mine.gif') } })
    await expect.poll(() => app.canTap('进度图片10')).toBe(true)
    app.world.machines[0]!.machine_progress = `${nine},/hers.png`
    await add(app, '进度图片10')
    await app.see('own.machineProgress.full')
    expect(app.requests(save)).toEqual([])
  })
  it('except for what the user has replaced or removed since', async () => {
    const app = await open('', {
      phone: { pickPicture: async () => file('1.gif'), pickVideo: async () => file('1.mp4') },
    })
    const stored = () => app.world.machines[0]!.machine_progress.split(',').filter(Boolean)
    await add(app, '进度图片1')
    await expect.poll(stored).toHaveLength(1)
    await app.tap('pages.machine.progressVideo')
    await expect.poll(stored).toHaveLength(2)
    const [wrong, film] = stored()
    await remove(app, '进度图片1')
    await expect.poll(stored).toHaveLength(1)
    await remove(app, '进度视频')
    await expect.poll(stored).toHaveLength(0)
    await add(app, '进度图片1')
    await expect.poll(stored).toHaveLength(1)
    expect([wrong, film]).not.toContain(stored()[0])
  })
  it('and is not sent if the stored files fail to load', async () => {
    let refuses = false
    const app = await open('', {
      phone: { pickPicture: async () => file('2.gif') },
      replies: { [list]: () => (refuses ? { state: 0, msg: 'Busy' } : { state: 1, data: { list: ['/1.png'] } }) },
    })
    await app.see('进度图片2')
    refuses = true
    await add(app, '进度图片2')
    await app.see('Busy')
    expect(app.sent(save)).toBeUndefined()
  })
})

describe('an uploaded picture', () => {
  const stored = (app: App) => app.world.machines[0]!.machine_progress.split(',').filter(Boolean)

  it.each<[how: string, fail: (late: ReturnType<App['hold']>) => void]>([
    ['was refused', late => late.reply({ state: 0, msg: 'Busy' })],
    ['got no reply', late => late.lose()],
  ])('shows the failure if the save %s, and is saved by a tap without another upload', async (_, fail) => {
    const app = await open('/1.png', { phone: { pickPicture: async () => file('2.gif') } })
    const late = app.hold(save)
    await add(app, '进度图片2')
    expect(app.shows('own.pictureSlot.failed')).toBe(false)
    fail(late)
    await app.see('own.pictureSlot.failed')
    await app.tap('own.pictureSlot.failed')
    await app.miss('own.pictureSlot.failed')
    expect([stored(app).length, app.requests(upload).length]).toEqual([2, 1])
  })
  it('is saved together with the next picture if its own save was refused', async () => {
    const app = await open('', { phone: { pickPicture: async () => file('1.gif') } })
    app.hold(save).reply({ state: 0, msg: 'Busy' })
    await add(app, '进度图片1')
    await app.see('own.pictureSlot.failed')
    await add(app, '进度图片2')
    await app.miss('own.pictureSlot.failed')
    expect(stored(app)).toHaveLength(2)
  })
  it('gives way to the previous picture if its save was refused and the user discards it', async () => {
    const app = await open('/1.png', { phone: { pickPicture: async () => file('2.gif') } })
    app.hold(save).reply({ state: 0, msg: 'Busy' })
    await add(app, '更换进度图片1')
    await app.see('own.pictureSlot.failed')
    await app.tap('删除进度图片1')
    await app.miss('own.pictureSlot.failed')
    await add(app, '进度图片2')
    await expect.poll(() => stored(app)).toEqual(['/1.png', expect.stringMatching(/^\/.+/)])
  })
  it('shows no failure if it was saved and only the reply was lost', async () => {
    const app = await open('', { phone: { pickPicture: async () => file('1.gif') } })
    const late = app.hold(save)
    await add(app, '进度图片1')
    app.world.machines[0]!.machine_progress = app.sent(save)!.machine_progress!
    late.lose()
    await app.see('own.request.stored')
    await app.miss('own.pictureSlot.failed')
  })
})

it('drops a picture that was replaced after its save got no reply', async () => {
  const app = await open('/1.png', { phone: { pickPicture: async () => file('2.gif') } })
  const [machine] = app.world.machines
  const lost = app.hold(save)
  await add(app, '进度图片2')
  machine!.machine_progress = app.sent(save)!.machine_progress!
  const late = app.hold(list)
  lost.lose()
  await app.see('own.request.unknown')
  await app.tap('删除进度图片2')
  late.reply()
  await add(app, '进度图片2')
  await expect.poll(() => app.requests(save)).toHaveLength(2)
  const stored = machine!.machine_progress.split(',').filter(Boolean)
  expect(stored).toEqual(['/1.png', expect.stringMatching(/^\/.+/)])
  expect(stored[1]).not.toBe(app.requests(save)[0]!.fields.machine_progress!.split(',')[1])
})

it('reports a failed upload after the user has left the page, and offers to resend it on return', async () => {
  const app = await open('', { phone: { pickPicture: async () => file('1.gif') } })
  const lost = app.hold(upload)
  await add(app, '进度图片1')
  await app.back()
  lost.lose()
  await app.see('A7，进度图片1：上传失败')
  expect(hasUnsaved()).toBe(true) // the browser asks before the user closes the window
  void nav.open('/managementItem_5/machineFollow/follow', { machine_code: 'A7' })
  await app.see('own.pictureSlot.failed')
  await app.tap('own.pictureSlot.failed')
  await app.miss('own.pictureSlot.failed')
  expect(app.world.machines[0]!.machine_progress).not.toBe('')
})

it('offers to resend the last of two pictures that failed in the same slot', async () => {
  const files = [file('2.gif'), file('3.gif')]
  const app = await open('/1.png', { phone: { pickPicture: async () => files.shift()! } })
  app.hold(save).reply({ state: 0, msg: 'Busy' })
  await add(app, '更换进度图片1')
  await app.see('own.pictureSlot.failed')
  const lost = app.hold(upload)
  await add(app, '更换进度图片1')
  lost.lose()
  await app.see('own.pictureSlot.failed')
  await app.back()
  void nav.open('/managementItem_5/machineFollow/follow', { machine_code: 'A7' })
  await app.see('own.pictureSlot.failed')
  await app.tap('own.pictureSlot.failed')
  await app.miss('own.pictureSlot.failed')
  expect(app.requests(upload)).toHaveLength(3)
  expect(app.world.machines[0]!.machine_progress).toMatch(/^\/(?!1\.png)/)
})

it('blocks a slot on return while its video is in flight', async () => {
  const app = await open('', { phone: { pickVideo: async () => file('1.mp4') } })
  const late = await app.comeBackDuring(upload, () => app.tap('pages.machine.progressVideo'))
  await app.see('pages.machine.progressImg')
  expect(app.canTap('pages.machine.progressVideo')).toBe(false)
  late.reply()
  await expect.poll(() => app.canTap('删除进度视频')).toBe(true)
})

it('offers no upload if the stored files fail to load', async () => {
  const app = await open('/1.png', { replies: { [list]: () => Promise.reject(new TypeError('lost')) } })
  await app.see('tips.loadFail')
  expect(app.shows('pages.machine.progressImg')).toBe(false)
})

it('keeps the stored pictures if a reload is refused', async () => {
  const app = await open('/1.png,/2.png', { phone: { pickPicture: async () => file('3.gif') } })
  await expect.poll(() => app.canTap('删除进度图片1')).toBe(true)
  void nav.open('/pages/management/management')
  await app.at('pages/management/management')
  app.hold(list).reply({ state: 0 })
  await app.back()
  await add(app, '进度图片4')
  await expect.poll(() => app.sent(save)?.machine_progress).toMatch(/^\/1\.png,\/2\.png,,\/[^,]+/)
})

it('refuses files that are too large', async () => {
  const app = await open('', {
    phone: { pickPicture: async () => file('1.gif', 512_001), pickVideo: async () => file('1.mp4', 52_428_801) },
  })
  await add(app, '进度图片1')
  await app.see('图片文件大小需小于500k')
  await app.tap('pages.machine.progressVideo')
  await app.see('视频文件大小需小于50M')
  expect(app.sent(upload)).toBeUndefined()
})
