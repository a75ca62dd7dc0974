import { expect, it } from 'vitest'
import { openApp, touch, withRights } from '@kit'
import { aMachine } from '../../../../stand-in/records/machines'
import { pickupCodes } from '../../../../stand-in/records/pickupCodes'

const list = '/nomall/cardc/lists'
const set = '/nomall/cardc/set'

const code = (self_id: number, machine_id: number) =>
  pickupCodes.make({ self_id, machine_id, self_code: `C${self_id}`, self_goods_num: self_id + 1 })
const open = (setup: Parameters<typeof openApp>[1] = {}) =>
  openApp('managementItem_8/offlineCard/offlineCard', {
    machines: [7, 8].map(id => aMachine({ machine_id: id, machine_code: `A${id}`, machine_title: `Hall ${id}` })),
    pickupCodes: [code(1, 7), code(2, 8), code(3, 8)],
    ...setup,
  })
type App = Awaited<ReturnType<typeof open>>
/** The buttons change a moment after the tap. */
async function startBatch(app: App) {
  await app.tap('common.batchOperation')
  await app.see('common.cancel')
}

it('asks for a selection, and voids only codes that are still visible', async () => {
  const app = await open()
  await app.see('C2 3件商品')
  await startBatch(app)
  await app.tap('pages.market.stopUse')
  await app.see('请选择取货码')
  await app.tap('C1')
  await app.tap('C2')
  await app.see('作废(2)')
  await app.tap('own.filter')
  await app.tap('components.select.deviceID')
  await app.tap('A8 (Hall 8)')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.miss('C1')
  expect(app.sent(list)).toMatchObject({ machine_code: '8' })
  await app.tap('作废(1)')
  await app.tap('common.confirm')
  await app.see('pages.market.voidSuccess')
  expect(app.requests(set).map(({ fields }) => fields)).toMatchObject([{ id: 'C2', state: '3' }])
  await app.miss('C2')
})

it('selects with "All" the results of a search that is still loading', async () => {
  const app = await open()
  await startBatch(app)
  await app.fill('pages.market.pleaseFillMachineKeyword', 'Hall 8')
  const late = app.hold(list)
  await touch(() => app.element('common.selectAll')!)
  await app.miss('C1')
  expect(app.shows('作废(')).toBe(false)
  late.reply()
  await app.see('作废(2)')
  expect(app.requests(list).filter(({ fields }) => fields.keywords)).toHaveLength(1)
})

it('selects nothing with "All" if the search in flight fails, not even after another search', async () => {
  const app = await open()
  await startBatch(app)
  await app.fill('pages.market.pleaseFillMachineKeyword', 'Hall 7')
  const late = app.hold(list)
  await touch(() => app.element('common.selectAll')!)
  late.lose()
  await app.see('tips.loadFail')
  await app.fill('pages.market.pleaseFillMachineKeyword', '')
  await app.press('Enter')
  await app.see('C3')
  expect(app.marked(/C\d+/)).toEqual([])
})

it('deselects with "All" the results of a new search if they were all selected before', async () => {
  const app = await open()
  await startBatch(app)
  await app.tap('common.selectAll')
  await app.fill('pages.market.pleaseFillMachineKeyword', 'Hall 8')
  await app.tap('common.selectAll')
  await app.miss('C1')
  await app.see('C2')
  expect(app.marked(/C\d+/)).toEqual([])
})

it('selects with "All" the results of one search, then those of the next', async () => {
  const app = await open()
  await startBatch(app)
  for (const [word, count] of [
    ['Hall 7', 1],
    ['Hall 8', 2],
  ] as const) {
    await app.fill('pages.market.pleaseFillMachineKeyword', word)
    await app.tap('common.selectAll')
    await app.see(`作废(${count})`)
  }
})

/** Selects three codes, types a word that matches two of them, and taps "Void", which starts the search. */
async function voidWhileSearching() {
  const app = await open()
  await startBatch(app)
  await app.tap('common.selectAll')
  await app.fill('pages.market.pleaseFillMachineKeyword', 'Hall 8')
  const search = app.hold(list)
  await app.tap('作废(3)')
  return { app, search }
}

it('voids only the codes that the search leaves visible', async () => {
  const { app, search } = await voidWhileSearching()
  expect(app.shows('common.confirm')).toBe(false)
  search.reply()
  await app.see('2个取货码')
  await app.tap('common.confirm')
  await app.see('pages.market.voidSuccess')
  expect(app.requests(set).map(({ fields }) => fields.id)).toEqual(['C2,C3'])
  await app.see('own.list.noMatch')
  await app.tap('own.list.clear')
  await app.see('作废(1)') // the hidden code is still selected
})

it('asks for no confirmation if the search fails, even after a retry', async () => {
  const { app, search } = await voidWhileSearching()
  search.lose()
  await app.tap('own.list.retry')
  await app.see('作废(2)')
  expect(app.shows('common.confirm')).toBe(false)
})

it('keeps the buttons in place if there are no codes', async () => {
  const app = await open()
  const placeOfNew = () => app.element('pages.market.createOrder')!.getBoundingClientRect().left
  const place = placeOfNew()
  await app.fill('pages.market.pleaseFillMachineKeyword', 'Nowhere')
  await app.press('Enter')
  await app.see('own.list.noMatch')
  expect([app.canTap('common.batchOperation'), placeOfNew()]).toEqual([false, place])
})

it('reloads the codes after a lost reply', async () => {
  const app = await open({ replies: { [set]: () => Promise.reject(new TypeError('lost')) } })
  await startBatch(app)
  await app.tap('common.selectAll')
  await app.tap('作废(3)')
  const before = app.requests(list).length
  await app.tap('common.confirm')
  await app.see('own.request.unknown')
  await expect.poll(() => app.requests(list).length).toBe(before + 1)
  await app.tap('common.confirm') // the reload hasn't closed the dialog
  await app.miss('own.request.unknown')
})

it('loads the codes of another tab, and ends the selection', async () => {
  const used = Array.from({ length: 11 }, (_, n) => ({ ...code(n + 11, 8), self_status: 1 }))
  const pickupCodes = [code(1, 7), ...used]
  const app = await open({ pickupCodes, ...withRights(85, 89) }) // the rights to open the list, and to void codes
  expect(app.shows('pages.market.createOrder')).toBe(false)
  await startBatch(app)
  await app.tap('C1')
  await app.tap('pages.machine.used')
  await app.scrollTo('C21')
  expect(app.sent(list)).toMatchObject({ state: '1', page: '2' })
  await app.miss('common.cancel')
  expect(app.shows('common.batchOperation')).toBe(false) // used codes can't be voided
  await app.tap('pages.machine.unuse')
  await startBatch(app)
  await app.see('C1')
  expect(app.marked(/C\d+/)).toEqual([])
})
