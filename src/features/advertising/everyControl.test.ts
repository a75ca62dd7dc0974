/*
 * Changes every control of an editor, saves, and compares the record in `app.world` with the
 * expected values. The stored records start with known values, so the result shows what was
 * changed: priority 4 becomes 5, and "Summer" becomes "Summer9". The ad and push tests share
 * `world`, whose second machine and further materials provide something else to select.
 */
import { describe, expect, it } from 'vitest'
import { app } from '@kit'
import { drinks } from '../../../stand-in/records/drinks'
import { aMachine } from '../../../stand-in/records/machines'
import { adverts, materials, pushes } from '../../../stand-in/records/marketing'
import { testEveryControl } from '../../../tests/everyControl'

const pictures = [1, 2].map(source_id => materials.make({ source_id }))
/**
 * The third material has type 2, which makes it the first video, "视频1", although its id is 3.
 */
const world = {
  machines: [43, 44].map(machine_id => aMachine({ machine_id, machine_title: `M${machine_id}`, machine_has_type: 5 })),
  materials: [...pictures, materials.make({ source_id: 3, source_type: 2 })],
}
/**
 * Matches a text that contains the year so many years from now and a hyphen. In 2030, `inYears(1)`
 * accepts "2031-" with any month and day.
 */
const inYears = (years: number) => expect.stringContaining(`${new Date().getFullYear() + years}-`) as string

// `testEveryControl` appends "9" to texts, adds 1 to numbers, and selects other options. It moves the end of a range further than
// its start. `elsewhere` lists what to tap on pages that a row opens.
describe('saves and reloads every control of', () => {
  it.each([
    [
      'an ad that is switched to videos',
      '/managementItem_11/adDetail/adDetail?advert_id=7',
      { advert_type: 0 },
      ['视频1'],
      { advert_style: 2, advert_site: 2, advert_banner_time: 0, source_id: '3' },
    ],
    [
      'a photo ad',
      '/managementItem_11/advertisingPhoto/advertisingPhotoDetail?advert_id=7',
      { advert_type: 1, advert_site: 4 },
      ['图片2'],
      { advert_style: 1, advert_site: 5, advert_banner_time: 6, source_id: '1,2' },
    ],
  ] as const)('%s', async (_, address, kind, taps, changed) => {
    // Starts with machine 43 and picture 1, so tapping "M44" and "图片2" extends the lists to
    // "43,44" and "1,2". Switching to videos drops the picture and leaves only "3".
    const stored = { advert_id: 7, advert_title: 'Summer', advert_first: 4, machine_id: '43', source_id: '1' }
    await testEveryControl(address, {
      ...world,
      adverts: [adverts.make({ ...stored, ...kind })],
      elsewhere: {
        'pages.advertisement.putMachine': ['M44'],
        'pages.advertisement.material': taps,
      },
    })
    // The list must contain exactly one ad, so a save that added a second one instead of changing
    // the first would fail here.
    expect(app.world.adverts).toEqual([
      expect.objectContaining({
        advert_title: 'Summer9',
        advert_start_date: inYears(1),
        advert_end_date: inYears(3),
        advert_start_time: '01:00',
        advert_end_time: '02:00',
        advert_cycle: '1,2,3,4,5,6,0',
        advert_first: 5,
        machine_id: '43,44',
        ...changed,
      }),
    ])
  })

  it('a product push', async () => {
    // Each machine has its own drinks: 1 belongs to machine 43 and 3 to machine 44. The expected
    // `picture_goods_id` of 3 therefore fits only the new machine.
    const drink = (collocation_id: number, collocation_title: string) =>
      drinks.make({ collocation_id, collocation_title })
    const stored = { picture_id: 7, picture_title: 'Summer', picture_machine_id: 43, picture_goods_id: 1 }
    await testEveryControl('/managementItem_11/productPush/productPushDetail?picture_id=7', {
      ...world,
      drinks: { 43: [drink(1, 'Green tea')], 44: [drink(3, 'Oolong')] },
      pushes: [pushes.make(stored)],
      elsewhere: {
        'pages.advertisement.putMachine': ['M43', 'M44'],
        'common.image': ['图片2'],
      },
      // Only machine 44 offers this drink, so that machine must be selected by the time of this
      // tap.
      before: () => app.tap('Oolong'),
    })
    expect(app.marked(/Oolong/)).toEqual(['Oolong'])
    expect(app.world.pushes).toEqual([
      expect.objectContaining({
        picture_title: 'Summer9',
        picture_start_date: inYears(1),
        picture_end_date: inYears(3),
        picture_start_time: '01:00',
        picture_end_time: '02:00',
        picture_cycle: '1,2,3,4,5,6,0',
        picture_first: 1,
        picture_machine_id: 44,
        picture_goods_id: 3,
        picture_source_id: 2,
      }),
    ])
  })
})
