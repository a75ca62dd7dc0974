/*
 * Opens a single pick-up code from the list and checks what its page shows and allows: saving it
 * as a picture, voiding it, and reloading without it. `open` prepares one machine and one code,
 * C7, which tests vary through `code`, while `setup` replaces records, replies or rights.
 */
import { expect, it } from 'vitest'
import { openApp, withRights } from '@kit'
import { aMachine } from '../../../../stand-in/records/machines'
import { pickupCodes } from '../../../../stand-in/records/pickupCodes'
import { scanCode } from '../../../../tests/scanCode'

const set = '/nomall/cardc/set'
const order = '/nomall/refund/get_order_detail'

async function open(
  code: Partial<ReturnType<typeof pickupCodes.make>> = {},
  setup: Parameters<typeof openApp>[1] = {},
) {
  const app = await openApp('managementItem_8/offlineCard/offlineCard', {
    machines: [aMachine({ machine_id: 7, machine_code: 'A7', machine_title: 'Hall' })],
    pickupCodes: [pickupCodes.make({ machine_id: 7, self_code: 'C7', ...code })],
    ...setup,
  })
  // The list opens on valid codes, so a used one has to be looked up under its own tab.
  if (code.self_status) await app.tap('pages.machine.used')
  await app.tap('Hall')
  await app.see(code.self_vali_time ?? 'pages.market.foreverValid')
  return app
}

// In neither case can the order supply the machine's name: it fails to load, or has no machine.
// "Hall" must come from elsewhere.
it.each([
  ['its order', () => new Response('', { status: 500 }), 'tips.loadFail'],
  ['a machine in its order', () => Response.json({ order_info: { orders_out: 'DD1' }, machine_info: null }), 'DD1'],
])('saves a valid code as a picture, and names its machine even without %s', async (_, reply, says) => {
  const app = await open({}, { replies: { [order]: reply } })
  await app.see(says)
  await app.see('设备名称： Hall')
  await app.tap('pages.market.createQrCode')
  await app.see('SN：C7 仅适用于设备ID A7(Hall)')
  expect(await scanCode()).toBe('C7')
  await app.tap('pages.market.saveToLoacl')
  await app.see('own.qrCode.saved')
})

it('keeps a code out of the address, and shows only its order after the app reloads', async () => {
  const app = await open()
  expect(location.href).not.toContain('C7')
  // Reopens the page with nothing but its query. As the code isn't in there, the page can't show
  // it or draw its picture.
  await app.relaunch(
    `/managementItem_8/offlineCardDetail/offlineCardDetail?${new URLSearchParams(app.query()).toString()}`,
  )
  await app.see('设备名称： Hall')
  expect([app.shows('C7'), app.shows('pages.market.createQrCode')]).toEqual([false, false])
})

it('voids a code after a confirmation, and returns to the list', async () => {
  const app = await open()
  await app.tap('pages.market.stopUse')
  await app.see('是否要作废')
  await app.tap('common.confirm')
  await app.see('pages.market.voidSuccess')
  // State 3 marks a code as void. The list of valid codes must then no longer show it.
  expect(app.sent(set)).toMatchObject({ id: 'C7', state: '3' })
  await app.at('managementItem_8/offlineCard/offlineCard')
  await app.miss('C7')
})

it('offers no actions for a used code, and "Void" only to accounts that may void codes', async () => {
  const used = await open({
    self_status: 1,
    self_create_time: '2026-01-01 08:00:00',
    self_vali_time: '2026-01-31 23:59:59',
    self_time: '2026-01-02 12:00:00',
  })
  await used.see('创建时间： 2026-01-01 08:00:00')
  await used.see('有效期： 2026-01-31 23:59:59 取货时间： 2026-01-02 12:00:00')
  expect(used.canTap('pages.market.createQrCode')).toBe(false)
  const guest = await open({}, withRights(85, 87)) // the rights to open the list, and to create codes
  expect(['pages.market.createQrCode', 'pages.market.stopUse'].map(guest.canTap)).toEqual([true, false])
})

it('shows after a lost reply that the code was voided', async () => {
  const app = await open()
  // Adds enough codes for the lists to have further pages. They go behind C7, which therefore
  // stays at index 0.
  app.world.pickupCodes.push(...Array.from({ length: 30 }, () => pickupCodes.make({ machine_id: 7 })))
  const { lose } = app.hold(set)
  await app.tap('pages.market.stopUse')
  await app.tap('common.confirm')
  // Voids the code on the server's side before the reply is lost. The page can't tell from the
  // lost reply, so it has to look the code up in the lists, and must find the new state there.
  app.world.pickupCodes[0]!.self_status = 3
  lose()
  await app.see('own.request.unknown')
  await app.tap('common.confirm')
  await app.see('pages.market.obsolete')
  expect(['pages.market.createQrCode', 'pages.market.stopUse'].map(app.canTap)).toEqual([false, false])
  // The lists of all four states load in parallel. One has the code on its first page, so no second pages load.
  expect(app.requests('/nomall/cardc/lists').filter(({ fields }) => fields.page !== '1')).toEqual([])
})
