import { expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { refuse } from '../../../../stand-in/answer'

const send = '/adapay/merchant/settleInDiy'
const regions = '/adapay_pro.json'

const provinces = {
  上海市: { items: { 浦东新区: {} } },
  浙江省: { items: { 杭州市: { items: { 西湖区: {} } } } },
}
// Must be the first test: the app keeps the regions once they have loaded.
it('sends nothing without the regions, and reloads them', async () => {
  let requestCount = 0
  const app = await openApp('profile/dataFillIn/orderPay', {
    replies: {
      [regions]: () => (++requestCount < 3 ? 'not yet' : `var threeSelectData = ${JSON.stringify(provinces)} `),
    },
  })
  await app.tap('common.submit')
  await app.see('tips.loadFail')
  expect(app.sent(send)).toBeUndefined()
  for (const text of ['merchantKind', 'governmentInstitutions']) await app.tap(`pages.personal.${text}`)
  await app.tap('common.confirm')
  await app.tap('common.submit')
  await app.see('pages.personal.openSuccess')
  expect(app.sent(send)).toMatchObject({
    mer_type: '7',
    province_code_name: '上海市',
    city_code_name: '浦东新区',
    district_code_name: '',
  })
})

// The purposes: 1 for orders, 2 for service renewals, 3 for orders in the mini-program.
it.each([
  ['orderPay', '1'],
  ['orderPay?style=3', '3'],
  ['renewPay', '2'],
])('opened as %s, enables the payment aggregator for purpose %s in the chosen region', async (page, style) => {
  const app = await openApp('profile/myWallet/myWallet')
  await app.relaunch(`profile/dataFillIn/${page}` as never)
  await app.tap('上海市浦东新区')
  await app.tap('浙江省')
  await app.tap('common.confirm')
  await app.tap('common.submit')
  await app.see('pages.personal.openSuccess')
  expect(app.sent(send)).toMatchObject({
    style,
    mer_type: '1',
    province_code_name: '浙江省',
    city_code_name: '杭州市',
    district_code_name: '西湖区',
  })
})

it.each<[string, Setup['replies'], string]>([
  [
    'reports success if the payment aggregator is already enabled',
    { [send]: () => refuse('重复操作') },
    'pages.personal.openSuccess',
  ],
  ['reports a refusal', { [send]: () => refuse('资质不足') }, '资质不足'],
])('%s', async (_, replies, said) => {
  const app = await openApp('profile/dataFillIn/orderPay', { replies })
  await app.tap('common.submit')
  await app.see(said)
})
