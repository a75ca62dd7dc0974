/*
 * Drives the contact pages through the running app, with the server's records held in `app.world`.
 * A test opens the list, acts as a user would, and then checks the shown text, the requests or the
 * stored records. `open` starts with two contacts and with two machines that both belong to
 * contact 4, unless a test passes other records. `edit` works only from that list, since it begins
 * by tapping a row.
 */
import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { aContact, aMachine } from '../../../../stand-in/records/machines'
import type { World } from '../../../../stand-in/world'

const address = 'managementItem_17/service/service'
const store = '/nomall/machine/machine_customer_create'
/**
 * The remark, both pictures and the hours are filled, so a save that drops or changes one of them
 * no longer equals `day`.
 */
const day = aContact({
  customer_id: 4,
  customer_title: 'Day shift',
  customer_mobile: '139',
  customer_pic: '/a.png',
  customer_qr: '/qr.png',
  customer_remark: 'On holidays too',
  customer_time: '08301800',
})
const open = (setup: Setup & Partial<World> = {}) =>
  openApp(address, {
    contacts: [day, aContact({ customer_id: 5, customer_title: 'Night shift' })],
    machines: [1, 2].map(machine_id => aMachine({ machine_id, machine_customer_id: 4 })),
    ...setup,
  })
const edit = async (app: Awaited<ReturnType<typeof open>>) => {
  await app.tap('Day shift')
  await app.tap('common.edit')
  // Waits for a label of the editor, so that the steps after `edit` don't act on the list.
  await app.see('common.remark')
}

it('lists contacts with the number of their machines, and finds them by name', async () => {
  const app = await open()
  await app.see('Night shift')
  // Both machines have `machine_customer_id` 4, hence 2 for the day shift and 0 for the night
  // shift.
  expect(app.rows()).toEqual(['Day shift 139 2台设备', 'Night shift 0台设备'])
  // The small "day" has to find "Day shift": the search ignores case.
  await app.fill('pages.customerService.nameTip', 'day')
  await app.press('Enter')
  await app.miss('Night shift')
  expect(app.shows('Day shift')).toBe(true)
})

it('saves an unchanged contact as it was', async () => {
  const app = await open()
  await edit(app)
  // This text comes from `customer_time` "08301800". Seeing it proves that the form has been
  // filled before it is confirmed.
  await app.see('08:30')
  await app.tap('common.confirm')
  await app.at(address)
  expect(app.world.contacts[0]).toEqual(day)
})

it("reports that somebody else has deleted a contact, and doesn't create it again", async () => {
  const app = await open()
  await edit(app)
  await app.fill('pages.customerService.name', 'Late shift')
  // Drops contact 4, the first of the two, while its editor is still open.
  app.world.contacts = app.world.contacts.slice(1)
  await app.tap('common.confirm')
  await app.see('own.request.gone')
  // The message alone isn't enough: a request to this address could have stored the contact again.
  expect(app.requests(store)).toEqual([])
})

it('removes a remark', async () => {
  const app = await open()
  await edit(app)
  await app.fill('common.remark', '')
  await app.tap('common.confirm')
  await app.at(address)
  // The empty text has to reach the server. If it were left out of the request, the old remark
  // could survive.
  expect(app.world.contacts[0]!.customer_remark).toBe('')
})

it('creates a contact once it has a name, a phone number and both pictures', async () => {
  const sizes = [10 * 1024 * 1024 + 1, 10 * 1024 * 1024, 1] // the first picture is a byte too large
  // Takes one size per call: 10485761 bytes are refused for the avatar, 10485760 are accepted, and
  // the QR picture has 1 byte.
  const pickPicture = async () => new File([new Uint8Array(sizes.shift()!)], 'a.png')
  const app = await open({ phone: { pickPicture } })
  const take = async (label: string) => {
    await app.tap(label)
    await app.tap('pages.advertisement.selectFromAlbum')
  }
  await app.tap('operate.customerServiceAdd')
  // Confirms the unfinished form and waits for the complaint about the first gap. The calls below
  // follow the order of `checks` in `useContact`: name, phone, avatar, QR picture.
  const misses = async (text: string) => {
    await app.tap('common.confirm')
    await app.see(text)
  }
  await misses('pages.customerService.nameTip')
  await app.fill('pages.customerService.name', 'Elena')
  await misses('tips.pleaseFillInPhone')
  await app.fill('pages.market.phoneNumber', '+34 600')
  await misses('pages.customerService.avatarTip1')
  await take('pages.customerService.avatar')
  await app.see('图片大小不能超过10M')
  await take('pages.customerService.avatar')
  await misses('pages.customerService.qrcodeTip')
  await take('pages.customerService.qrcode')
  await app.tap('common.confirm')
  await app.at(address)
  await app.see('Elena')
  const sent = app.sent(store)!
  // The phone number loses its space, and hours that were never touched are sent as eight zeros.
  expect(sent).toMatchObject({ customer_id: '0', customer_mobile: '+34600', customer_time: '00000000' })
  expect(sent).not.toHaveProperty('customer_remark')
  // The keys come in the order of the uploads, avatar first. If the refused picture had been
  // stored too, it would take the first place and the comparison would fail.
  const [avatar, qr] = Object.keys(app.world.files)
  expect([sent.customer_pic, sent.customer_qr]).toEqual([avatar, qr])
})

it('opens the page that assigns machines, and reloads the list on return', async () => {
  const app = await open()
  await app.tap('Night shift')
  await app.tap('operate.distributionEquipment')
  await app.at('managementItem_12/salesPromotionAdd/salesSelectEquip')
  expect(app.query()).toEqual({ disabled: '0', service_id: '5' })
  // Changes the records directly instead of using the other page. The list can show the new counts
  // only if it asks the server again on return.
  for (const machine of app.world.machines) machine.machine_customer_id = 5
  await app.back()
  await app.see('2台设备')
  expect(app.rows()).toEqual(['Day shift 139 0台设备', 'Night shift 2台设备'])
})

it('deletes a contact after a confirmation', async () => {
  const app = await open()
  await app.tap('Night shift')
  await app.tap('common.delete')
  await app.see('own.ask.deleteContact')
  await app.tap('common.confirm')
  await app.miss('Night shift')
})

describe('the list', () => {
  // 109 opens the page, and the second right adds a single action.
  it.each([
    [109, 112, 'common.edit'],
    [109, 113, 'common.delete'],
    [109, 114, 'operate.distributionEquipment'],
  ])('offers a user with the rights %i and %i only %s', async (page, right, offered) => {
    const app = await open(withRights(page, right))
    await app.tap('Day shift')
    // Includes the button that adds a contact, so the test also proves that it stays hidden.
    const all = ['common.edit', 'common.delete', 'operate.distributionEquipment', 'operate.customerServiceAdd']
    expect(all.filter(app.shows)).toEqual([offered])
  })
  it('offers no actions to a user who may only see the page', async () => {
    const app = await open(withRights(109))
    await app.see('Day shift')
    // With no action to offer, the row itself must not react to a tap.
    expect(app.canTap('Day shift')).toBe(false)
  })
})
