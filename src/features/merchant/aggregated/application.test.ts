import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { t } from '@/language'
import { ok, refuse, type Context, type Reply } from '../../../../stand-in/answer'
import { merchantAnswers } from '../../../../stand-in/answers/merchant'
import { makeWorld, type World } from '../../../../stand-in/world'

const page = 'profile/dataFillIn/lusvekData'
const findPath = '/adapay/merchant/accountgFind'
const register = '/adapay/merchant/accountOpening'
const settle = '/adapay/merchant/settleIn'
const addPaper = '/adapay/merchant/addLicence'
const submit = '/adapay/merchant/submitLicence'
const reading = '/nomall/agent/index'

let photos = 0
const pickPicture = async () => new File(['x'], `${++photos}.jpg`, { type: 'image/jpeg' })
const open = (setup: Setup & Partial<World> = {}) => openApp(page, { as: 'newcomer', phone: { pickPicture }, ...setup })
type App = Awaited<ReturnType<typeof open>>

async function photograph(app: App, paper: string) {
  await app.tap(paper)
  await app.tap('pages.advertisement.takePhoto')
}
async function photographAndRead(app: App, paper: string) {
  await photograph(app, paper)
  await app.see('pages.personal.imgOrcSuccessTip')
  await app.tap('common.confirm')
}
async function fillSettlement(app: App) {
  await photograph(app, 'pages.personal.storePictures')
  await app.tap('pages.personal.merchantKind')
  await app.tap('common.confirm')
  await app.tap('pages.personal.settledRegion')
  await app.tap('common.confirm')
}
async function signIn(app: App, name: string) {
  await app.fill('pages.login.pleaseFillInAccount', name)
  await app.fill('pages.login.pleaseFillInPassword', 'secret1')
  await app.tap('pages.login.signIn')
}
/** The stored record already fills in the first step. */
async function openSecondStep(setup: Setup = {}) {
  const app = await open({ as: 'aggregated', ...setup })
  await app.tap('common.nextStep')
  await app.see('pages.personal.registrationInfo')
  return app
}

it('registers an enterprise with its papers', async () => {
  const app = await open()
  await app.fill('pages.personal.registerPhone', '13800138008')
  await app.fill('pages.personal.contactName', 'Alex Wang')
  await app.fill('pages.personal.contactPhone', '13800138009')
  await app.fill('pages.message.email', 'new@example.com')
  await photographAndRead(app, 'pages.personal.businessLicenseFront')
  expect(app.value('pages.personal.businessLicenseCode')).toBe('91330100MA2ABCDE0X')
  await app.fill('pages.personal.merchantShortName', '每日鲜')
  await app.fill('pages.personal.merchantPhone', '057188880000')
  await app.tap('pages.personal.merchantValidityStart')
  await app.tap('common.confirm')
  await app.tap('pages.personal.longTerm')
  await app.fill('pages.personal.registerAddress', '中山路 1 号')
  await app.fill('pages.personal.businessAddress', '中山路 2 号')
  await photograph(app, 'pages.personal.idcardFront')
  await photographAndRead(app, 'pages.personal.idcardBack')
  await app.fill('pages.personal.legalCertificatesPhone', '13800138008')
  await photographAndRead(app, 'pages.personal.bankCardFront')
  await app.see('Harbor Bank')
  await app.tap('common.nextStep')
  await app.see('tips.pleaseSelectRegion')
  expect(app.sent(register)).toBeUndefined()
  await app.tap('pages.personal.bankCardRegion')
  await app.tap('common.confirm')
  await app.tap('common.nextStep')
  await app.see('pages.personal.registrationInfo')
  const [licence, front, back, card] = Object.keys(app.world.files)
  expect(app.sent(register)).toMatchObject({
    agent_adapay_license: licence,
    agent_adapay_front: front,
    agent_adapay_back: back,
    agent_adapay_bank: card,
    agent_id: '8',
    entry_mer_type: '1',
    mer_name: 'Daily Fresh Store',
    mer_start_valid_date: expect.stringMatching(/^20\d{6}$/) as string,
    mer_valid_date: '20991231',
    legal_type: '0',
    legal_idno: '330100199001011234',
    legal_start_cert_id_expires: '20200101',
    legal_id_expires: '20991231',
    card_id_mask: '6222020200012345678',
    card_name: 'Harbor Bank',
    bank_acct_type: '1',
    prov_code_name: 'Zhejiang',
    area_code_name: 'Hangzhou',
  })
  expect(app.requests(reading).map(({ fields }) => [fields.req_type, fields.idcard_type, fields.img])).toEqual([
    ['3', '0', licence],
    ['1', '0', front],
    ['1', '1', back],
    ['2', '0', card],
  ])

  await photograph(app, 'pages.personal.storePictures')
  await app.tap('common.submit')
  await app.see('pages.personal.shopHeadImgTip')
  await photograph(app, 'pages.personal.shopHeadImg')
  await app.tap('common.submit')
  await app.see('pages.personal.merchantKindTip')
  await app.tap('pages.personal.merchantKind')
  await app.tap('pages.personal.governmentInstitutions')
  await app.tap('common.confirm')
  await app.tap('common.submit')
  await app.see('pages.personal.settledRegionTip')
  expect(app.sent(settle)).toBeUndefined()
  await app.tap('pages.personal.settledRegion')
  await app.tap('Guangdong')
  await app.tap('common.confirm')
  await app.tap('common.submit')
  await app.see('pages.personal.submitSuccessWait')
  const region = { province_code_name: 'Guangdong', city_code_name: 'Foshan', district_code_name: '' }
  expect(app.sent(settle)).toMatchObject({ mer_type: '7', ...region })
  const [store, room] = Object.keys(app.world.files).slice(4)
  expect(app.requests(addPaper).map(({ fields }) => [fields.picture_type, fields.picture_path])).toEqual([
    ['05', card],
    ['02', front],
    ['03', back],
    ['01', licence],
    ['04', store],
    ['99', room],
  ])
  expect(app.world.singles[8]!.operator.agent_adapay_status).toBe(1)
  await app.at('profile/profile/profile')

  await app.relaunch('profile/myWallet/myWallet')
  await app.tap('pages.personal.merchantInformation')
  await app.at('profile/dataFillIn/checkJhData')
  await app.see('注册手机号： 13800138008 联系人姓名： Alex Wang 联系人手机号： 13800138009')
  await app.see('注册地址： 中山路 1 号 经营地址： 中山路 2 号 商户简称： 每日鲜 商户电话： 057188880000')
  await app.see('银行名称： Harbor Bank 银行卡号： 6222020200012345678')
  await app.see('pages.personal.shopHeadImg')
  const pictures = [...document.querySelectorAll('.page:not(.under) figure')]
  expect(pictures.map(one => new URL(one.querySelector('img')!.src).pathname)).toEqual([
    licence,
    front,
    back,
    card,
    store,
    room,
  ])
})

describe('a draft', () => {
  it('reopens at the same step for the same account, but not for another', async () => {
    const app = await openSecondStep()
    await app.tap('common.preStep')
    await app.fill('pages.personal.contactName', '李雷')
    await app.tap('common.nextStep')
    await photograph(app, 'pages.personal.storePictures')
    await app.relaunch('pages/index/index')
    await app.relaunch(page)
    await app.see('pages.personal.registrationInfo')
    expect(app.canTap('更换门头照片')).toBe(true)
    await app.tap('common.preStep')
    expect(app.value('pages.personal.contactName')).toBe('李雷')
    expect(JSON.stringify({ ...localStorage, ...sessionStorage })).not.toMatch(/李雷|6222020200012345678/)

    await app.relaunch('pages/index/index')
    await app.tap('pages.login.changeAccount')
    await signIn(app, 'newcomer')
    await app.at('pages/index/index')
    await app.relaunch(page)
    await app.see('pages.personal.merchantType')
    expect(app.value('pages.personal.contactName')).toBe('')
  })

  it('survives an expired session', async () => {
    const app = await open({ as: 'aggregated' })
    await app.fill('pages.personal.contactName', '李雷')
    await app.relaunch('pages/index/index')
    app.world.tokens = {}
    await app.tap('设备列表')
    await app.at('pages/login/login')
    await signIn(app, 'aggregated')
    await app.at('managementItem_2/machineList/machineList')
    await app.relaunch(page)
    await app.see('pages.personal.merchantType')
    expect(app.value('pages.personal.contactName')).toBe('李雷')
  })

  it('receives a picture whose upload was in flight when the page was left', async () => {
    const app = await open()
    const late = app.hold('/nomall/wx/uploads')
    await photograph(app, 'pages.personal.idcardFront')
    await app.relaunch('pages/index/index')
    await app.relaunch(page)
    expect(app.canTap('common.nextStep')).toBe(false)
    late.reply(ok({ list: '/pictures/papers/front.svg' }))
    await expect.poll(() => app.canTap('更换身份证正面')).toBe(true)
    await expect.poll(() => app.canTap('common.nextStep')).toBe(true)
  })

  it.each([true, false])(
    'offers a retry for an upload that fails after the user has left (and returned: %s)',
    async before => {
      const app = await open({ as: 'aggregated' })
      const late = app.hold('/nomall/wx/uploads')
      await photograph(app, '更换身份证正面')
      await app.relaunch('pages/index/index')
      if (before) await app.relaunch(page)
      late.lose()
      await app.see('身份证正面：上传失败')
      if (!before) await app.relaunch(page)
      await app.see('own.pictureSlot.failed')
      await app.tap('own.pictureSlot.failed')
      await app.miss('own.pictureSlot.failed')
      await app.see('pages.personal.imgOrcSuccessTip')
    },
  )

  it('warns once per visit of pictures that failed to upload', async () => {
    const app = await open({ as: 'aggregated', replies: { '/nomall/wx/uploads': () => refuse('') } })
    await photograph(app, '更换身份证正面')
    await photograph(app, '更换身份证反面')
    await app.tap('common.nextStep')
    await app.see('上传失败：身份证正面，身份证反面')
    expect(app.sent(register)).toBeUndefined()
    await app.tap('common.nextStep')
    await app.see('pages.personal.registrationInfo')
    await app.relaunch('pages/index/index')
    await app.relaunch(page)
    await app.tap('common.nextStep')
    await app.see('上传失败：身份证正面，身份证反面')
    expect(app.requests(register)).toHaveLength(1)
    await app.relaunch('pages/index/index')
    await app.relaunch(page)
    await app.tap('删除身份证正面')
    await app.tap('删除身份证反面')
    await app.tap('common.nextStep')
    await app.see('pages.personal.registrationInfo')
  })

  it('is sent again if it was changed while an earlier version was in flight', async () => {
    const app = await open({ as: 'aggregated' })
    const late = app.hold(register)
    await app.tap('common.nextStep')
    await app.relaunch('pages/index/index')
    await app.relaunch(page)
    await app.fill('pages.personal.bankCardNum', '6222000099998888')
    late.reply(ok())
    await expect.poll(() => app.canTap('common.nextStep')).toBe(true)
    await app.tap('common.nextStep')
    await app.see('pages.personal.registrationInfo')
    expect(app.sent(register)).toMatchObject({ card_id_mask: '6222000099998888' })
  })

  it('is sent again with a photo that was still being chosen when the first version was accepted', async () => {
    let choose!: (file: File) => void
    const album = () => new Promise<File>(resolve => (choose = resolve))
    const app = await open({ as: 'aggregated', phone: { pickPicture: album } })
    const late = app.hold(register)
    await app.tap('common.nextStep')
    await app.relaunch('pages/index/index')
    await app.relaunch(page)
    await photograph(app, '更换银行卡正面')
    late.reply(ok())
    await app.see('pages.personal.registrationInfo')
    choose(await pickPicture())
    await app.see('pages.personal.imgOrcSuccessTip')
    await app.tap('common.confirm')
    await app.tap('common.nextStep')
    await app.see('pages.personal.registrationInfo')
    const cards = app.requests(register).map(({ fields }) => fields.agent_adapay_bank)
    expect(cards[1]).not.toBe(cards[0])
  })

  it('is merged with changes from another phone', async () => {
    const app = await open({ as: 'aggregated' })
    await app.fill('pages.personal.contactName', '李雷')
    const changeThere = (card: object) => void Object.assign(app.world.singles[9]!.aggregated, card)
    changeThere({ card_id_mask: '6222000099998888' })
    await app.tap('common.nextStep')
    await app.see('pages.personal.registrationInfo')
    expect(app.sent(register)).toMatchObject({ cont_name: '李雷', card_id_mask: '6222000099998888' })
    await fillSettlement(app)
    changeThere({ agent_adapay_bank: '/new.jpg' })
    await app.tap('common.submit')
    await app.see('pages.personal.submitSuccessWait')
    expect(app.requests(addPaper)[0]!.fields).toMatchObject({ picture_type: '05', picture_path: '/new.jpg' })
    await app.relaunch('profile/dataFillIn/checkJhData')
    await app.see('商户类型： 小微商户')
  })

  it.each([refuse('busy'), ok({ list: [] })])("isn't sent if the server suddenly returns no record: %j", async none => {
    const app = await open({ as: 'aggregated' })
    app.hold('/adapay/merchant/getLicence').reply(none)
    await app.tap('common.nextStep')
    await app.see('own.request.notSaved')
    expect(app.sent(register)).toBeUndefined()
  })

  it.each<[what: string, odd: Record<string, string | number | null>]>([
    ['a region that no list contains', { prov_code_name: '海南省', area_code_name: '三沙市' }],
    ["types that the form doesn't offer", { entry_mer_type: 3, bank_acct_type: '9' }],
    ['numbers instead of texts, and days in another format', { cust_tel: 57188880000, legal_id_expires: '2040-01-01' }],
    ['empty fields that need no value', { license_code: null, mer_start_valid_date: null, mer_valid_date: '' }],
  ])('is sent as stored if nothing was changed: %s', async (_, odd) => {
    const { singles } = makeWorld()
    const before = { ...singles[9]!.aggregated, ...odd }
    singles[9]!.aggregated = structuredClone(before)
    const app = await open({ as: 'aggregated', singles })
    await app.tap('common.nextStep')
    await app.see('pages.personal.registrationInfo')
    const texts = Object.entries(before).map(([name, value]) => [name, String(value ?? '')])
    expect(app.world.singles[9]!.aggregated).toMatchObject(Object.fromEntries(texts) as object)
  })

  it('is sent with the changes of all controls, and shows them after a reload', async () => {
    const app = await open({ as: 'aggregated' })
    await app.tap('pages.personal.merchantType')
    await app.tap('pages.personal.enterprise')
    await app.tap('common.confirm')
    await photographAndRead(app, '更换营业执照正面')
    const typed = {
      usr_phone: ['registerPhone', '13900000001'],
      cont_name: ['contactName', '李雷'],
      cont_phone: ['contactPhone', '13900000002'],
      mer_name: ['merchantName', '新店 A'],
      mer_short_name: ['merchantShortName', '新店'],
      cust_tel: ['merchantPhone', '057100000003'],
      license_code: ['businessLicenseCode', '91330100MA2NEW000X'],
      reg_addr: ['registerAddress', '新路 1 号'],
      cust_addr: ['businessAddress', '新路 2 号'],
      legal_name: ['legalName', '韩梅梅'],
      legal_idno: ['legalCertificatesNum', '33010019900101999X'],
      legal_mp: ['legalCertificatesPhone', '13900000004'],
      card_id_mask: ['bankCardNum', '6222000000000000005'],
    }
    for (const [row, text] of Object.values(typed)) await app.fill(`pages.personal.${row!}`, text!)
    await app.fill('pages.message.email', 'new@example.com')
    for (const day of ['有效期起始日：2020-01-01', '证件起始日期：2020-01-01']) {
      await app.tap(day)
      await app.tap('2021')
      await app.tap('common.confirm')
    }
    await app.tap('pages.personal.bankAccountType')
    await app.tap('pages.personal.forPrivate')
    await app.tap('common.confirm')
    await app.tap('pages.personal.bankName')
    await app.tap('Merchants Bank')
    await app.at(page)
    expect(app.requests('/bank.json')).toHaveLength(1) // the payment aggregator's banks
    await app.tap('pages.personal.bankCardRegion')
    await app.tap('Guangdong')
    await app.tap('common.confirm')
    await app.tap('common.nextStep')
    await app.see('pages.personal.registrationInfo')

    const texts = Object.fromEntries(Object.entries(typed).map(([field, [, text]]) => [field, text]))
    const chosen = {
      ...texts,
      entry_mer_type: '1',
      customer_email: 'new@example.com',
      mer_start_valid_date: '20210101',
      mer_valid_date: '20991231',
      legal_start_cert_id_expires: '20210101',
      legal_id_expires: '20991231',
      card_name: 'Merchants Bank',
      bank_acct_type: '2',
      prov_code_name: 'Guangdong',
      area_code_name: 'Dongguan',
    }
    expect(app.sent(register)).toMatchObject(chosen)
    const again = await open({ as: 'aggregated', singles: app.world.singles })
    await again.see('Guangdong Dongguan')
    for (const [row, text] of Object.values(typed)) expect(again.value(`pages.personal.${row!}`)).toBe(text)
    await again.relaunch('profile/dataFillIn/checkJhData')
    await again.see('银行名称： Merchants Bank 银行卡号： 6222000000000000005 账户类型： 对私')
  })
})

it('requires a day if the one read from an identity card is invalid', async () => {
  const list = { start_date: '20200101', end_date: '2040' }
  const app = await open({ as: 'aggregated', replies: { [reading]: () => ok({ list }) } })
  await photographAndRead(app, '更换身份证反面')
  await app.tap('common.nextStep')
  await app.see('pages.personal.idcardExpiryDateTip')
  await app.tap('pages.personal.legalCertificatesValidityEnd')
  await app.tap('common.confirm')
  await app.miss('pages.personal.idcardExpiryDateTip')
  await app.tap('common.nextStep')
  await app.see('pages.personal.registrationInfo')
})

it('leaves the last day of a paper as it is while the user corrects the first', async () => {
  const { singles } = makeWorld()
  Object.assign(singles[9]!.aggregated, { legal_start_cert_id_expires: '20290301', legal_id_expires: '20291231' })
  const app = await open({ as: 'aggregated', singles })
  for (const [before, year] of [
    ['2029', '2030'],
    ['2030', '2028'],
  ] as const) {
    await app.tap(`证件起始日期：${before}-03-01`)
    await app.tap(year)
    await app.tap('common.confirm')
  }
  await app.tap('common.nextStep')
  await app.see('pages.personal.registrationInfo')
  expect(app.sent(register)).toMatchObject({ legal_start_cert_id_expires: '20280301', legal_id_expires: '20291231' })
})

describe('a new bank card', () => {
  const change = '更换银行卡正面'
  const read = (card_no: string, bank_name: string): Reply => ({ state: 1, data: { list: { card_no, bank_name } } })

  it('is read before anything is sent, and keeps what the user types meanwhile', async () => {
    const app = await open({ as: 'aggregated' })
    const first = app.hold(reading)
    await photograph(app, change)
    await app.see('tips.loading')
    const second = app.hold(reading)
    await photograph(app, change)
    first.reply(read('1111', 'Merchants Bank'))
    await app.settled()
    await app.see('Harbor Bank')
    expect(app.canTap('common.nextStep')).toBe(false)
    await app.fill('pages.personal.bankCardNum', '6222 0000 1111 2222 444')
    second.reply(read('2222', '农业银行'))
    await app.see('pages.personal.imgOrcSuccessTip')
    await app.tap('common.confirm')
    await app.tap('common.nextStep')
    await app.see('pages.personal.registrationInfo')
    expect(app.sent(register)).toMatchObject({ card_id_mask: '6222000011112222444', card_name: '中国农业银行' })
  })

  it('leaves the old number in place if its photo is unreadable, and tells the user', async () => {
    const app = await open({ as: 'aggregated', replies: { [reading]: () => refuse('') } })
    await photograph(app, change)
    await app.see('pages.personal.imgOrcFailTip')
    expect(app.value('pages.personal.bankCardNum')).toBe('6222020200012345678')
  })
})

it.each([
  [1, 'pages.personal.registerWait', register],
  [2, 'pages.personal.settledWait', settle],
])('sends nothing while an earlier request of step %i is under review', async (type, said, path) => {
  const find = ({ fields }: Context) => (fields.type === String(type) ? refuse('', 2) : ok())
  const app = await open({ as: 'aggregated', replies: { [findPath]: find } })
  await app.tap('common.nextStep')
  if (type === 2) await app.tap('common.submit')
  await app.see(said)
  expect(app.sent(path)).toBeUndefined()
})

it.each([
  ['accepts it', {}],
  ['calls it a repetition', { [register]: () => refuse('重复操作') }],
])(
  'sends new pictures, but no other bank card, while a registration is under review: the server %s',
  async (_, replies) => {
    let inReview = false
    const app = await openSecondStep({ replies: { ...replies, [findPath]: () => (inReview ? refuse('', 2) : ok()) } })
    inReview = true
    await app.tap('common.preStep')
    await app.fill('pages.personal.bankCardNum', '6222000099998888')
    await app.tap('common.nextStep')
    await app.see('pages.personal.registerWait')
    await app.relaunch('pages/index/index')
    await app.relaunch(page)
    await app.tap('common.nextStep')
    await app.see('pages.personal.registerWait')
    expect(app.requests(register)).toHaveLength(1)
    await app.fill('pages.personal.bankCardNum', '6222020200012345678')
    await photographAndRead(app, '更换身份证正面')
    await app.tap('common.nextStep')
    await app.see('pages.personal.registrationInfo')
    expect(app.requests(register)).toHaveLength(2)
  },
)

it('hides the merchant rows after a change to "enterprise", until an error in one of them is reported', async () => {
  const app = await open({ as: 'aggregated' })
  await app.fill('pages.personal.merchantShortName', '')
  await app.tap('pages.personal.merchantType')
  await app.tap('pages.personal.enterprise')
  await app.tap('common.confirm')
  await app.miss('pages.personal.merchantShortName')
  await app.see('pages.personal.forPublic')
  await app.fill('pages.personal.contactName', '')
  await app.tap('common.nextStep')
  await app.see('pages.personal.contactNameTip')
  await app.miss('pages.personal.merchantShortName')
  await app.fill('pages.personal.contactName', '李雷')
  await app.tap('common.nextStep')
  await app.see('pages.personal.merchantShortNameTip')
  await app.see('pages.personal.merchantShortName')
  await app.tap('pages.personal.merchantType')
  await app.tap('pages.personal.miniature')
  await app.tap('common.confirm')
  await app.see('pages.personal.forPrivate') // the usual account of a micro merchant
})

/** The requests that "submit" sends, in sequence. */
const chain = [findPath, settle, addPaper, addPaper, addPaper, addPaper, addPaper, submit]
it.each(chain.map((path, n) => [n, path] as const))(
  'finishes the submission on the next attempt if the reply to request %i was lost: %s',
  async (n, path) => {
    const lostNumber = chain.slice(0, n + 1).filter(one => one === path).length
    let requestCount = 0
    const losing = async (ask: Context) => {
      const reply = await merchantAnswers[path]!(ask)
      if (path === findPath && ask.fields.type === '1') return reply
      if (++requestCount === lostNumber) throw new TypeError('connection lost')
      return reply
    }
    const app = await open({ as: 'aggregated', replies: { [path]: losing } })
    // The stand-in never ends its reviews of a merchant with this name. Even so, the form can repeat its own requests.
    await app.fill('pages.personal.merchantShortName', 'Review')
    await app.tap('common.nextStep')
    await fillSettlement(app)
    await app.tap('common.submit')
    await app.see('own.request.failed')
    await app.relaunch('pages/index/index')
    await app.relaunch(page)
    await app.tap('common.submit')
    await app.see('pages.personal.submitSuccessWait')
    expect(app.world.singles[9]!.aggregated.is_submitted).toBe(true)
  },
)

describe('papers that the server refuses', () => {
  const refusing = (...types: string[]) => ({
    [addPaper]: (ask: Context) =>
      types.includes(ask.fields.picture_type!) ? refuse('Too large') : merchantAnswers[addPaper]!(ask),
  })
  it('are named once the others have been submitted', async () => {
    const app = await openSecondStep({ replies: refusing('01', '03', '05') })
    await fillSettlement(app)
    await app.tap('common.submit')
    await app.see(t('own.papers.refused', ['银行卡正面 身份证反面 营业执照正面']))
    expect(app.requests(submit)).toHaveLength(1)
    await app.at('profile/profile/profile')
    await app.see('银行卡正面') // the dialog stays
  })
  it('are named even if only a second attempt learns that all were submitted', async () => {
    const app = await openSecondStep({ replies: refusing('03') })
    await fillSettlement(app)
    const late = app.hold(submit)
    await app.tap('common.submit')
    late.lose()
    await app.see('own.request.failed')
    app.world.singles[9]!.aggregated.is_submitted = true
    await app.tap('common.submit')
    await app.see(t('own.papers.refused', ['身份证反面']))
  })
  it("don't include those that it already has", async () => {
    const app = await openSecondStep({ replies: { [addPaper]: () => refuse('重复操作') } })
    await fillSettlement(app)
    await app.tap('common.submit')
    await app.see('pages.personal.submitSuccessWait')
    expect(app.requests(addPaper)).toHaveLength(5)
  })
})

it('reports no success if a paper was replaced after all had been submitted', async () => {
  const refusal = '操作失败：商户基础数据的当前审核状态是P,不允许上传材料'
  const app = await openSecondStep()
  await fillSettlement(app)
  const late = app.hold(submit)
  await app.tap('common.submit')
  late.lose()
  await app.see('own.request.failed')
  app.world.singles[9]!.aggregated.is_submitted = true
  await photograph(app, '更换门头照片')
  await app.tap('common.submit')
  await app.see(refusal)
  await app.miss('pages.personal.submitSuccessWait')
})

it('reports the outcome to a user who has left, and keeps his current page open', async () => {
  const app = await openSecondStep()
  await fillSettlement(app)
  const late = app.hold(settle)
  await app.tap('common.submit')
  await app.relaunch('pages/index/index')
  late.reply(ok())
  await app.see('pages.personal.submitSuccessWait')
  await new Promise(resolve => setTimeout(resolve, 1600))
  await app.at('pages/index/index')
})

it("doesn't let a sub-account send anything", async () => {
  const readable = () => ({ state: 1, data: { list: {} } })
  const app = await openApp(page, { ...withRights(1), replies: { '/adapay/merchant/getLicence': readable } })
  await app.see('pages.personal.merchantType')
  expect(app.shows('common.nextStep')).toBe(false)
})
