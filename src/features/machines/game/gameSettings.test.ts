/*
 * Tests the page that edits a machine's game, from loading through checks to the request that is
 * sent. Most tests open the page with a made-up reply of the server, change some fields and
 * confirm. They then compare the sent fields, which arrive as strings, or make sure that nothing
 * was sent at all.
 */
import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { currency } from '@/shared/currency'

const read = '/dev'
const set = '/nomall/game/set'
/**
 * The test's own replies are spread last, so they can replace the reply to `read` as well.
 */
const open = (settings: object | null, replies: Setup['replies'] = {}) =>
  openApp('/managementItem_2/gameSetting/gameSetting?machine_code=860921043&&machine_id=43', {
    replies: { [read]: () => ({ state: 1, data: settings }), ...replies },
  })
/**
 * At a price of 2, the amount of 1000 is reached after 1000 / 2 = 500 plays.
 */
const guaranteed = { machine_game_total: 1000, machine_game_set: 20, machine_game_price: 2, machine_game_pay: 1 }
const free = { ...guaranteed, machine_game_total: 0, machine_game_pay: 0 }

it('saves the settings of a guaranteed win', async () => {
  const app = await open(guaranteed)
  expect(app.sent(read)).toMatchObject({ req_type: 'init', code: '860921043' })
  await app.see('玩满500次')
  await app.fill('own.gameSetting.playPrice', '3')
  await app.press('Tab')
  currency.value = { name: '美元', value: '$' }
  // 1000 / 3 is 333.3…, and the plays are rounded up to 334, since 333 plays would pay only 999.
  // The new currency must show without a reload.
  await app.see('玩满334次，累计支付$1000.00后')
  // A probability goes out with two decimals: 33.333 becomes 33.33.
  await app.fill('own.gameSetting.passProbability', '33.333')
  await app.tap('own.gameSetting.balancePay')
  await app.tap('common.confirm')
  await app.see('tips.setSuccess')
  expect(app.sent(set)).toMatchObject({
    machine_id: '43',
    game_total: '1000',
    game_set: '33.33',
    game_price: '3',
    game_pay: '0',
  })
  await app.at('pages/index/index')
})

// A stored 150 must go back unchanged, so that a save of other fields isn't blocked or altered by
// it.
it('saves a stored probability above 100 %', async () => {
  const app = await open({ ...guaranteed, machine_game_set: 150 })
  await app.tap('common.confirm')
  await app.see('tips.setSuccess')
  expect(app.sent(set)).toMatchObject({ game_set: '150', game_pay: '1' })
})

it.each([
  ['0', free],
  ['missing', { ...free, machine_game_total: null, machine_game_set: null }],
])('sends neither amount nor probability without a guarantee, whose stored amount is %s', async (_, settings) => {
  const app = await open(settings)
  // Waits until the stored price shows, so that the 0 is typed into a loaded form.
  await expect.poll(() => app.value('own.gameSetting.playPrice')).toBe('2.00')
  await app.fill('own.gameSetting.playPrice', '0')
  await app.tap('common.confirm')
  // A price of 0 is a valid entry; only an empty one is refused.
  expect(app.sent(set)).toMatchObject({ game_price: '0', game_pay: '0' })
  // The fields must be absent, not 0, because the form leaves them undefined while the guarantee
  // is off.
  expect(app.sent(set)).not.toHaveProperty('game_total')
  expect(app.sent(set)).not.toHaveProperty('game_set')
})

// Null, an empty array and a record without any amounts all count as never set up.
it.each([[null], [[]], [{ machine_game_total: null, machine_game_set: '', machine_game_price: null }]])(
  'shows defaults if the server sends %j for a game that was never set up',
  async settings => {
    const app = await open(settings)
    await expect.poll(() => app.value('own.gameSetting.playPrice')).toBe('10.00')
    // The default amount and probability are already in the form while the guarantee is off, so
    // switching it on is enough to send 1000 and 50.
    await app.tap('own.gameSetting.setGuarantee')
    await app.tap('common.confirm')
    await expect
      .poll(() => app.sent(set))
      .toMatchObject({ game_total: '1000', game_set: '50', game_price: '10', game_pay: '0' })
  },
)

describe('a save is refused', () => {
  it.each([
    ['without a price', 'own.gameSetting.playPrice', '', 'own.gameSetting.playPriceTip'],
    ['with an invalid price', 'own.gameSetting.playPrice', '2 a', '单次价格不是数字'],
    ['without an amount', 'own.gameSetting.bottomAmount', '', 'own.gameSetting.bottomAmountTip'],
    ['without a probability', 'own.gameSetting.passProbability', '', 'own.gameSetting.passProbabilityTip'],
  ])('%s', async (_, field, typed, text) => {
    const app = await open(guaranteed)
    await app.fill(field, typed)
    await app.tap('common.confirm')
    await app.see(text)
    // The checks run before the request, so a refused entry never reaches the server.
    expect(app.requests(set)).toEqual([])
  })
  it('by the server, with a message', async () => {
    const app = await open(guaranteed, { [set]: () => ({ state: 0 }) })
    await app.tap('common.confirm')
    await app.see('tips.setFail')
  })
})

it('loads nothing if id and code in the address belong to different machines', async () => {
  // The code is the one used above, but the id is 118 instead of 43. The pair is checked first, so
  // the settings aren't even requested.
  const app = await openApp('/managementItem_2/gameSetting/gameSetting?machine_code=860921043&machine_id=118')
  await app.see('own.list.retry')
  expect([app.canTap('common.confirm'), app.requests(read)]).toEqual([false, []])
})

it("reports that nothing was saved if the machine's code has changed", async () => {
  // The reply below reads this variable at each request, so a later assignment changes what the
  // server says about the machine.
  let code = '860921043'
  const app = await open(guaranteed, {
    '/nomall/machine/machine_select': () => ({
      state: 1,
      msg: 'Done',
      data: { list: { machine_id: 43, machine_code: code } },
    }),
  })
  await app.see('common.confirm')
  // The page has loaded by now. Saving looks the machine up again, finds another code than the
  // address names, and must stop before `set`.
  code = '860921044'
  await app.tap('common.confirm')
  await app.see('own.request.notSaved')
  expect(app.requests(set)).toEqual([])
})

it('offers no save until the settings have loaded', async () => {
  const app = await open(guaranteed, { [read]: () => ({ state: 0 }) })
  await app.tap('own.list.retry')
  // One request from opening the page and one from the retry. Both are refused, so the button to
  // confirm must stay hidden.
  expect(app.requests(read)).toHaveLength(2)
  expect(app.shows('common.confirm')).toBe(false)
})
