/*
 * Drives the bank pages through the opened app, with server replies that single tests replace. The
 * first group fills in a bank, a region and a branch on the look-up page, then searches for the
 * interbank number. The second opens the bank list directly and checks when a typed name can be
 * confirmed.
 */
import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { ok, refuse } from '../../../../stand-in/answer'

const page = 'profile/bank/bank'
const lookUp = 'profile/bank/bankCode'
const codes = '/nomall/agent/getBankCode'

describe('the interbank number', () => {
  // Leaves the look-up page with Merchants Bank, Zhejiang, Hangzhou and a branch chosen. On the
  // way it checks that choosing a branch or searching too early only brings up a tip, so the order
  // of the taps matters.
  async function openFilled() {
    const app = await openApp(lookUp)
    await app.tap('pages.personal.openOtherBank')
    await app.see('pages.personal.openAccountRegionTip')
    await app.tap('common.search')
    await app.see('tips.pleaseComplete')
    await app.tap('pages.personal.openBank')
    await app.tap('Merchants Bank')
    await app.at(lookUp)
    await app.tap('pages.personal.openAccountRegion')
    // Nothing is picked before confirming, so the region is the picker's initial selection, which
    // the checks below expect to be Zhejiang and Hangzhou.
    await app.tap('common.confirm')
    await app.tap('pages.personal.openOtherBank')
    await app.at(page)
    expect(app.query()).toEqual({
      bank_type: '2',
      province_id: 'Zhejiang',
      city_id: 'Hangzhou',
      bank_name: 'Merchants Bank',
    })
    expect(app.sent('/nomall/agent/gen_bank_address')).toMatchObject({ province_id: 'Zhejiang', city_id: 'Hangzhou' })
    await app.tap('Merchants Bank Xihu branch')
    await app.at(lookUp)
    return app
  }

  it('is found for a branch', async () => {
    const app = await openFilled()
    await app.see('Zhejiang Hangzhou Xihu')
    await app.tap('common.search')
    await app.see('102331000012')
    expect(app.sent(codes)).toMatchObject({
      add_branchcard_title: 'Merchants Bank Xihu branch',
      add_bankcard_title: 'Merchants Bank',
      add_bankcard_pro: 'Zhejiang',
      add_bankcard_city: 'Hangzhou',
    })
  })

  // A branch belongs to one bank and region, so changing either must clear it. The search is then
  // stopped before any request for the number.
  it.each([
    ['bank', 'pages.personal.openBank', ['Farmers Bank']],
    ['region', 'pages.personal.openAccountRegion', ['Ningbo', 'common.confirm']],
  ])('needs another branch if the %s changes', async (_, row, choices) => {
    const app = await openFilled()
    for (const text of [row, ...choices]) await app.tap(text)
    await app.at(lookUp)
    await app.miss('Merchants Bank Xihu branch')
    await app.tap('common.search')
    expect(app.sent(codes)).toBeUndefined()
  })

  // A successful reply with an empty number gives the same message as a refusal, while an HTML
  // page with status 502 is reported as unusable.
  it.each([
    ['the bank has none', () => ok({ list: { bank_code: '' } }), 'pages.personal.interbankNumSearchFail'],
    ['the server refuses', () => refuse(''), 'pages.personal.interbankNumSearchFail'],
    ["the reply isn't the platform's", () => new Response('<h1>', { status: 502 }), 'own.request.unusable'],
  ])('reports a failure if %s', async (_, reply, said) => {
    const app = await openFilled()
    app.hold(codes).reply(reply())
    await app.tap('common.search')
    await app.see(said)
  })
})

describe('a bank', () => {
  it.each([
    ['fails to load', () => new Response('<h1>', { status: 502 }), 'tips.loadFail'],
    ['is refused', () => ({ state: 5, msg: '', data: {} }), 'pages.personal.noBankAvailableTip'],
  ])("can be typed if the list %s, but can't be empty", async (_, reply, says) => {
    const app = await openApp(`/${page}?bank_type=1`, { replies: { '/nomall/agent/gen_bank': reply } })
    await app.see(says)
    expect(app.canTap('common.confirm')).toBe(false)
    await app.fill('pages.personal.bankList', '杭州银行')
    expect(app.canTap('common.confirm')).toBe(true)
  })
  it('can be searched, and typed if the list lacks it', async () => {
    const app = await openApp(`/${page}?bank_type=1&adapay=1`)
    const search = async (text: string) => {
      await app.fill('pages.personal.bankList', text)
      await app.press('Enter')
    }
    await search('merch')
    await app.miss('Farmers Bank')
    await search('Farm')
    await app.see('Farmers Bank')
    await search('杭州银行')
    await app.see('pages.personal.noBankAvailableTip')
    await app.tap('common.confirm')
    await app.see('own.picker.nobodyWaits') // no page has asked for a bank: the test opened this one directly
    // Three searches, but a single request for the list: each search must filter what is already
    // loaded.
    expect(app.requests('/bank.json')).toHaveLength(1)
  })
})
