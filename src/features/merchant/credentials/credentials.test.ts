import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'

const regional = '/nomall/agent/macao_agent_add'
const malaysian = '/pay/Malaysia/configMalaysia'
const centre = 'profile/profile/profile'
const regions = 'profile/areaSelect/areaSelect'
const result = 'profile/updateSuccess/updateSuccess'
const submit = 'common.submit'
const macao: PagePath = '/profile/dataFillIn/aomenTwData?area=Aomen'
const shop = 'pages.personal.shopNum'

type App = Awaited<ReturnType<typeof openApp>>
async function fill(app: App, values: Record<string, string>) {
  for (const [field, value] of Object.entries(values)) await app.fill(`pages.personal.${field}`, value)
}
const ofMacao = {
  merchantName: 'Café Wong',
  shopNum: 'Hall 3',
  merchantNum: '123456 789012345',
  terminalNum: '00000001',
  secretKey: 'aB3xyz7890',
}

it('submits valid credentials, and shows them in the wallet', async () => {
  const app = await openApp(centre, { as: 'newcomer' })
  await app.tap('pages.personal.myWallet')
  await app.at(regions)
  await app.tap('pages.personal.chineseMacao')
  await app.see('pages.personal.openTip')
  await app.tap(submit)
  await app.see('pages.personal.merchantNameTip')
  await fill(app, { ...ofMacao, merchantNum: '12345678901234' })
  await app.tap(submit)
  await app.see('pages.personal.merchantNumTip1')
  expect(app.requests(regional)).toEqual([])

  await fill(app, ofMacao)
  await app.tap(submit)
  await app.at(result)
  expect(app.query()).toEqual({ pay_type: 'mo' })
  expect(app.sent(regional)).toMatchObject({
    pay_type: 'mo',
    bocmacau:
      '{"merchantid":"123456789012345","trmno":"00000001","key":"aB3xyz7890","store":"Hall 3","merchant":"Café Wong"}',
  })
  await app.back()
  await app.at(centre)
  await app.tap('pages.personal.myWallet')
  await app.at('profile/dataFillIn/checkData')
  await app.see('******7890')
  await app.see('Café Wong')
})

it.each([
  [
    'Shanghai',
    'sh',
    { appID: 'app 1', appKey: 'k1', merchantNum: 'M1', terminalNum: 'T1', systemID: 's 1', systemNum: 'S1' },
    { appId: 'app 1', appKey: 'k1', mid: 'M1', tid: 'T1', msgSrc: 's 1', msgSrcId: 'S1' },
  ],
  [
    'Tw',
    'tw',
    { merchantName: 'Shop 1', channelID: '0012', channelSecretKey: 'k1' },
    { merchantid: 'Shop 1', trmno: '0012', key: 'k1' },
  ],
  ['Taiguo', 'tl', { token: 'one\ntwo' }, { token: 'one\ntwo' }],
])('%s: sends each credential in its own field', async (area, pay_type, typed, sent) => {
  const app = await openApp(`/profile/dataFillIn/aomenTwData?area=${area}`, { as: 'newcomer' })
  expect(app.shows('pages.personal.merchantSHInfoTip')).toBe(area === 'Tw') // it concerns Line Pay
  await fill(app, typed as Record<string, string>)
  await app.tap(submit)
  await app.at(result)
  expect(app.sent(regional)).toMatchObject({ pay_type })
  expect(JSON.parse(app.sent(regional)!.bocmacau!)).toEqual(sent)
})

it('keeps the line breaks of keys', async () => {
  const app = await openApp('profile/dataFillIn/MalaysiaData', { as: 'newcomer' })
  const key = '-----BEGIN KEY-----\nabc\n-----END KEY-----'
  await fill(app, { clientID: 'id 1 ', clientSecret: 's3-cret', privateKey: `${key}\n`, publicKey: key, storeID: '7' })
  await app.tap(submit)
  await app.at(result)
  const config = { client_id: 'id 1', client_secret: 's3-cret', private_key: key, public_key: key, store_id: '7' }
  expect(app.sent(malaysian)).toMatchObject(config)
  expect(app.world.singles[8]!.malaysia).toMatchObject(config)
})

describe('a draft', () => {
  const value = (app: App) => app.value(shop)
  it('is kept until the server has accepted it', async () => {
    const app = await openApp(regions, { as: 'newcomer', replies: { [regional]: () => ({ state: 0, msg: 'no' }) } })
    const open = () => app.tap('pages.personal.chineseMacao')
    await open()
    await fill(app, ofMacao)
    await app.back()
    await open()
    await app.tap(submit)
    await app.see('tips.submitError')
    expect(value(app)).toBe(ofMacao.shopNum)

    const late = await app.comeBackDuring(regional, () => app.tap(submit), open)
    expect(app.canTap(submit)).toBe(false)
    await app.back()
    late.reply({ state: 1, msg: '', data: {} })
    await app.see('pages.personal.applyTip')
    await app.at(regions)
    await open()
    expect(value(app)).toBe('')
  })
})

it('tells where to find the outcome after a lost reply', async () => {
  const app = await openApp(macao, {
    as: 'newcomer',
    replies: { [regional]: () => Promise.reject(new TypeError('lost')) },
  })
  await fill(app, ofMacao)
  await app.tap(submit)
  await app.see('操作可能已生效，请在“我的钱包”中确认')
})

it.each<[what: string, page: PagePath, field: string]>([
  ['credentials', macao, shop],
  ['another bank card', 'profile/dataFillIn/changeBankCard', 'pages.personal.newBankCardNum'],
  ['another identity card', 'profile/dataFillIn/changeIDCard', 'pages.personal.idcardFront'],
  ['a request for the payment aggregator', 'profile/dataFillIn/orderPay', 'pages.personal.merchantKind'],
])("doesn't let a clerk submit %s", async (_, page, field) => {
  const app = await openApp(page, { as: 'clerk' })
  await app.see(field)
  expect(app.canTap(submit)).toBe(false)
})
