import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { refuse } from '../../../../stand-in/answer'
import { makeWorld } from '../../../../stand-in/world'

const page = 'profile/dataFillIn/checkData'
const result = 'profile/updateSuccess/updateSuccess'
const save = '/nomall/agent/agent_add'

describe('credentials', () => {
  const credentials = {
    sh: { appId: 'app 1', appKey: 'keyABCDEFG', mid: 'M1', tid: 'T1', msgSrc: 'S1', msgSrcId: 'S2' },
    mo: { merchantid: '123456789012345', trmno: '00000001', key: 'keyABCDEFG', store: '7', merchant: 'Wong' },
    tw: { merchantid: 'Shop 1', trmno: '0012', key: 'keyABCDEFG' },
    tl: { token: 'keyABCDEFG' },
  }
  it.each(Object.entries(credentials))(
    'show for the provider "%s", with a masked secret',
    async (pay_type, bocmacau) => {
      const { singles } = makeWorld()
      Object.assign(singles[10]!.operator, { pay_type, bocmacau })
      const app = await openApp(`/${page}?isSubmit=-1&pay_type=${pay_type}`, { as: 'tw', singles })
      await app.see('******DEFG')
      expect(app.shows('keyABC')).toBe(false)
      for (const value of Object.values(bocmacau)) if (!value.startsWith('key')) expect(app.shows(value)).toBe(true)
      expect(app.canTap('pages.personal.registerWeChatMerchantTip')).toBe(pay_type === 'sh')
    },
  )
  it('show for Malaysia', async () => {
    const { singles } = makeWorld()
    const keys = { client_secret: 'keyHIJKLMN', private_key: 'keyABCDEFG' }
    Object.assign(singles[10]!.malaysia, { client_id: 'C1', ...keys, public_key: 'open', store_id: 'S7' })
    const app = await openApp(`/${page}?isSubmit=-1&pay_type=MYR`, { as: 'tw', singles })
    await app.see('******DEFG')
    await app.see('******KLMN')
    expect(['C1', 'open', 'S7', 'key'].filter(app.shows)).toEqual(['C1', 'open', 'S7'])
  })
})

describe('the page that submits a registration', () => {
  it('shows the reason of a refusal, unless it says "accepted, in review"', async () => {
    const app = await openApp(page)
    await app.tap('pages.personal.readAndAccepted')
    app.hold(save).reply(refuse('证件已过期'))
    await app.tap('common.submit')
    await app.see('证件已过期')
    await app.tap('common.confirm')
    app.hold(save).reply(refuse('已接收,待审核'))
    await app.tap('common.submit')
    await app.at(result)
  })
  it('sends nothing if the record fails to reload, and lets the user retry', async () => {
    const app = await openApp(page)
    await app.tap('pages.personal.readAndAccepted')
    app.hold('/nomall/agent/agent_info').reply(refuse('busy'))
    await app.tap('common.submit')
    await app.see('own.request.notSaved')
    expect(app.sent(save)).toBeUndefined()
    await app.tap('common.submit')
    await app.at(result)
  })
  it('forgets the interbank number if the branch has changed on another phone', async () => {
    const { singles } = makeWorld()
    singles[7]!.merchant.add_branchcard_title = 'Harbor Bank High-Tech Zone branch'
    const app = await openApp(page, { singles })
    await app.tap('pages.personal.readAndAccepted')
    await app.tap('common.submit')
    await app.tap('common.confirm')
    await app.fill('pages.personal.interbankNumber', '102331000012')
    app.world.singles[7]!.merchant.add_branchcard_title = 'Harbor Bank Binjiang branch'
    await app.tap('common.confirm')
    await app.see('own.request.changed')
    await app.tap('common.submit')
    await app.at(result)
    expect(app.sent(save)).toMatchObject({ add_branchcard_title: 'Harbor Bank Binjiang branch' })
    expect(app.sent(save)).not.toHaveProperty('bkCode')
  })
  it("can't submit before both steps of the registration have been saved", async () => {
    const { singles } = makeWorld()
    singles[7]!.merchant.add_agent_title = ''
    const app = await openApp(page, { singles })
    await app.see('Alex Wang')
    expect(app.canTap('common.submit')).toBe(false)
  })
  it('shows the record of an enterprise, even if the path of a picture is null', async () => {
    const { singles } = makeWorld()
    Object.assign(singles[7]!.merchant, {
      add_merchant_type: 2,
      add_license_number: '91330100MA2ABCDE0X',
      add_settlement: 2,
      add_bankcard: null,
      add_bankcard_name: 'Daily Fresh Ltd.',
      add_bankcard_area: 'Binjiang',
    })
    const app = await openApp(page, { singles })
    await app.see('法人姓名： Alex Wang 身份证号码： 330100199001011234 银行账号： 6222020200012345678')
    await app.see('开户银行： Harbor Bank 开户地区： Zhejiang Hangzhou Binjiang 开户支行： Harbor Bank Xihu branch')
    await app.see('开户名称： Daily Fresh Ltd. 手机号码： 13800138000 营业执照号： 91330100MA2ABCDE0X')
    const pictures = [...document.querySelectorAll('.page:not(.under) figure')]
    expect(pictures.map(one => one.textContent + new URL(one.querySelector('img')!.src).pathname)).toEqual([
      '身份证正面/pictures/papers/front.svg',
      '身份证反面/pictures/papers/back.svg',
      '门头照片/pictures/shop/door.svg',
      '店内照片/pictures/shop/room.svg',
    ])
  })
  it('returns to the first step on "Change"', async () => {
    const app = await openApp('profile/dataFillIn/dataFillIn')
    await app.tap('common.nextStep')
    await app.fill('pages.login.code', '123456')
    await app.tap('common.nextStep')
    await app.at(page)
    await app.tap('common.change')
    await app.at('profile/dataFillIn/dataFillIn')
  })
})

it('continues an incomplete registration with its first step', async () => {
  const app = await openApp(`/${page}?isSubmit=0&pay_type=cn`)
  await app.tap('pages.personal.continueToFill')
  await app.at('profile/dataFillIn/dataFillIn')
})
