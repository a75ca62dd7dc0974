import { describe, expect, it } from 'vitest'
import { openApp, type Story } from '@kit'
import { pickMaterials } from '@/shared/materials/pickMaterials'
import { materials } from '../../../../stand-in/records/marketing'

const page = 'managementItem_11/sourceMaterial/sourceMaterial'
const pictures = Array.from({ length: 30 }, (_, n) => materials.make({ source_id: 101 + n }))
const videos = Array.from({ length: 7 }, (_, n) => materials.make({ source_id: 201 + n, source_type: 2 }))
const library = { materials: [...videos, ...pictures] }

describe('materials are chosen', () => {
  async function ask(given: Parameters<typeof pickMaterials>[0], story: Story = {}) {
    const app = await openApp('profile/bank/bank', { ...library, ...story })
    const chosen = pickMaterials(given)
    await app.at(page)
    await app.see('common.jump')
    return { app, chosen: chosen.then(them => them?.map(({ source_id }) => source_id)) }
  }

  it('on several pages, and come in the order of the library', async () => {
    const { app, chosen } = await ask({ use: 'pictureAd', chosen: ['115', 999] })
    expect(app.isMarked('图片15')).toBe(true) // it opens where the first one is
    await app.tap('图片24')
    await app.tap('1')
    await app.tap('图片2')
    await app.see('选定 素材（3/30）')
    await app.tap('确认(3)')
    expect(await chosen).toEqual([102, 115, 124])
  })

  it.each([
    ['pictureAd', 13, 'pages.advertisement.selectImgTip1'],
    ['videoAd', 6, 'pages.advertisement.selectVideoTip'],
    ['paymentCode', 2, 'pages.advertisement.selectImgTip'],
  ] as const)('for a %s not %i of them, and not none', async (use, many, text) => {
    const { app, chosen } = await ask({ use, chosen: [] })
    const ofKind = use === 'videoAd' ? videos : pictures
    await app.tap('common.confirm')
    await app.see('请选择素材')
    await app.tap('common.selectAll')
    await app.tap(`确认(${ofKind.length})`)
    await app.see(text)
    await app.tap('common.selectAll')
    const name = (n: number) => `${use === 'videoAd' ? '视频' : '图片'}${n}`
    for (let n = 1; n <= many; n++) {
      if (n === 13) await app.tap('2')
      await app.tap(name(n))
    }
    await app.tap(`确认(${many})`)
    await app.see(text)
    await app.tap(name(many))
    await app.tap(many === 2 ? '确认(1)' : `确认(${many - 1})`)
    expect(await chosen).toEqual(ofKind.slice(0, many - 1).map(({ source_id }) => source_id))
  })

  it('for a push: another one takes no mark until the first has lost its own', async () => {
    const { app, chosen } = await ask({ use: 'push', chosen: [130] })
    expect(app.isMarked('图片30')).toBe(true)
    await app.tap('1')
    expect(app.canTap('图片1')).toBe(false)
    await app.tap('3')
    await app.tap('图片30')
    await app.tap('1')
    await app.tap('图片1')
    await app.tap('确认(1)')
    expect(await chosen).toEqual([101])
  })

  it('for a push whose picture has left the library', async () => {
    const { app } = await ask({ use: 'push', chosen: [999] })
    expect(app.canTap('图片1')).toBe(true)
  })
})
