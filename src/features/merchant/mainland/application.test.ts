import { describe, expect, it, vi } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { hasUnsaved } from '@/navigation/unsaved'
import { ok, refuse, type Context, type Reply } from '../../../../stand-in/answer'
import { makeWorld, type World } from '../../../../stand-in/world'

const first = 'profile/dataFillIn/dataFillIn'
const second = 'profile/dataFillIn/dataFillInNext'
const review = 'profile/dataFillIn/checkData'
const result = 'profile/updateSuccess/updateSuccess'
const save = '/nomall/agent/agent_add'
const reading = '/nomall/agent/index'

let photos = 0
const pickPicture = async () => new File(['x'], `${++photos}.jpg`, { type: 'image/jpeg' })
const open = (setup: Setup & Partial<World> = {}, page: typeof first | typeof second = first) =>
  openApp(page, { phone: { pickPicture }, ...setup })
type App = Awaited<ReturnType<typeof open>>

async function photograph(app: App, paper: string) {
  await app.tap(paper)
  await app.tap('pages.advertisement.takePhoto')
}
async function photographAndRead(app: App, paper: string) {
  await photograph(app, paper)
  await app.see('pages.personal.imgOrcSuccessTip')
  await app.tap('pages.personal.noted')
}
/** Confirms a picker without another choice. */
async function confirmChoice(app: App, row: string) {
  await app.tap(row)
  await app.tap('common.confirm')
}
async function submit(app: App) {
  await app.at(review)
  await app.tap('pages.personal.readAndAccepted')
  await app.tap('common.submit')
}

it('registers an individual, and shows his data in wallet and review', async () => {
  const app = await open({ as: 'newcomer' })
  await app.tap('common.nextStep')
  await app.see('pages.personal.idcardFrontTip')
  await photograph(app, 'pages.personal.idcardFront')
  await app.miss('pages.personal.idCardName')
  await photographAndRead(app, 'pages.personal.idcardBack')
  expect(app.value('pages.personal.idcardNumber')).toBe('330100199001011234')
  await photographAndRead(app, 'pages.personal.bankCardFront')
  await app.see('Harbor Bank')
  await confirmChoice(app, 'pages.personal.openAccountRegion')
  await app.tap('pages.personal.openOtherBank')
  await app.tap('Harbor Bank High-Tech Zone branch')
  await app.at(first)
  await app.tap('common.nextStep')

  await app.at(second)
  await app.fill('pages.personal.merchantName', 'Daily 24')
  await confirmChoice(app, 'pages.personal.area')
  await app.see('pages.personal.merchantNameTip1')
  await app.fill('pages.personal.merchantName', '每日鲜 24')
  await app.fill('common.addressDetail', '188 Harbor Road')
  await photograph(app, 'pages.personal.doorPhoto')
  await photograph(app, 'pages.personal.indoorPhoto')
  await app.fill('pages.market.phoneNumber', '13800')
  await app.tap('pages.login.getVerificationCode')
  await app.see('tips.pleaseFillInPhone')
  expect(app.shows('(s)')).toBe(false)
  await app.fill('pages.market.phoneNumber', '13800138008')
  await app.tap('pages.login.getVerificationCode')
  expect(app.sent('/nomall/agent/get_verify_code')).toMatchObject({ mobile: '13800138008' })
  await app.see('(s) ')
  await app.fill('pages.login.code', '000000')
  await app.fill('pages.message.email', 'new@example.com')
  await app.tap('common.nextStep')
  await app.see('pages.personal.checkFailTip')
  await app.fill('pages.login.code', '123456')
  await app.tap('common.nextStep')

  await app.at(review)
  await app.see('每日鲜 24')
  await app.see('Zhejiang Hangzhou Xihu')
  expect(app.canTap('common.submit')).toBe(false)
  await submit(app)
  await app.see('No interbank number was found for this branch, please enter it')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.see('pages.personal.interbankNumberTip')
  await app.fill('pages.personal.interbankNumber', '1023 3100 0012')
  await app.tap('common.confirm')
  await app.at(result)
  const [front, back, card, door, indoor] = Object.keys(app.world.files)
  expect(app.sent(save)).toMatchObject({
    agreeProtocol: '3',
    bkCode: '102331000012',
    add_agent_title: '每日鲜 24',
    add_idcard_front: front,
    add_idcard_reverse: back,
    add_bankcard: card,
    add_agent_door: door,
    add_agent_indoor: indoor,
  })

  await app.relaunch('profile/profile/profile')
  await app.tap('pages.personal.myWallet')
  await app.see('Harbor Bank')
  await app.tap('Harbor Bank · 尾号5678')
  await app.at(review)
  await app.see('商户类型： 个人 商户名称： 每日鲜 24')
  await app.see('持卡人姓名： Alex Wang 身份证号码： 330100199001011234')
  await app.see('pages.personal.changeIdCardInfo')
})

/** The stored licence of a company. */
const licence = {
  add_license: '/pictures/papers/licence.svg',
  add_license_number: '91330100MA2ABCDE0X',
  add_license_name: 'Daily Fresh Store',
  add_license_pro: 'Zhejiang',
  add_license_city: 'Hangzhou',
  add_license_area: 'Binjiang',
  add_license_street: '188 Harbor Road',
}
const company = { add_settlement: 2, add_bankcard_name: 'Daily Fresh Store' }
it.each<[who: string, more: Record<string, string | number>]>([
  ['an individual', {}],
  ['an individual whose identity card is valid until 2040', { add_idcard_validity: '20200101,20400101' }],
  ['an enterprise', { add_merchant_type: 2, ...licence, ...company }],
  [
    'a public institution without a licence number',
    { add_merchant_type: 3, add_license: '/x.svg', add_settlement: 2, add_cert_type: 'CERTIFICATE_TYPE_2394' },
  ],
])('keeps the record of %s through all steps if nothing is changed', async (_, more) => {
  const { singles } = makeWorld()
  const before = { ...singles[7]!.merchant, ...more }
  const texts = Object.fromEntries(Object.entries(before).map(([name, value]) => [name, String(value)]))
  singles[7]!.merchant = structuredClone(before)
  const app = await open({ singles })
  const stored = () => {
    const { merchant } = app.world.singles[7]!
    return Object.fromEntries(Object.entries(merchant).map(([name, value]) => [name, String(value)]))
  }
  await app.see('pages.personal.idCardName')
  await app.tap('common.nextStep')
  if (before.add_merchant_type !== 1) {
    await app.see('pages.personal.mismatchTip')
    await app.tap('common.confirm')
  }
  await app.at(second)
  expect(stored()).toEqual(texts)
  await app.fill('pages.login.code', '123456')
  await app.tap('common.nextStep')
  await app.at(review)
  expect(stored()).toEqual(texts)
  await submit(app)
  await app.at(result)
  expect(stored()).toEqual(texts)
})

it('leaves the last day of an identity card as it is while the user corrects the first', async () => {
  const { singles } = makeWorld()
  singles[7]!.merchant.add_idcard_validity = '20290301,20291231'
  const app = await open({ singles })
  for (const [day, year] of [
    ['2029-03-01', '2030'],
    ['2030-03-01', '2028'],
  ] as const) {
    await app.tap(day)
    await app.tap(year)
    await app.tap('common.confirm')
  }
  await app.tap('common.nextStep')
  await app.at(second)
  expect(app.sent(save)).toMatchObject({ add_idcard_validity: '20280301,20291231' })
})

it('sends the changes of all controls, and shows them after a reload', async () => {
  const { singles } = makeWorld()
  Object.assign(singles[7]!.merchant, { add_merchant_type: 2, ...licence, ...company })
  const app = await open({ singles })
  const choose = async (row: string, ...choices: string[]) => {
    await app.tap(row)
    for (const choice of choices) await app.tap(choice)
    await app.tap('common.confirm')
  }
  const fill = async (texts: Record<string, string>) => {
    for (const [row, text] of Object.entries(texts)) await app.fill(row, text)
  }
  await choose('pages.personal.merchantType', 'pages.personal.governmentInstitutions')
  await choose('pages.personal.certificateType', 'pages.personal.companyType3')
  await choose('2020-01-01', '2021')
  await app.tap('pages.personal.longTerm')
  await choose('components.select.endTime')
  await choose('tips.pleaseSelectRegion', 'Guangdong')
  await photograph(app, 'pages.personal.bankLicense')
  await choose('pages.personal.openAccountRegion', 'Ningbo')
  await app.tap('pages.personal.openBank')
  await app.tap('Merchants Bank')
  await app.at(first)
  await app.tap('pages.personal.openOtherBank')
  await app.tap('Merchants Bank Binjiang branch')
  await app.at(first)
  const ofFirst = {
    'pages.personal.idCardName': '韩梅梅',
    'pages.personal.idcardNumber': '33010019900101999X',
    'pages.personal.businessLicenseNum': '91330100MA2NEW000X',
    'pages.personal.companyName': '新公司',
    'common.addressDetail': '新路 100 号',
    'pages.personal.bankCardAccount': '6222000000000000005',
    'pages.personal.openAccountName': '新公司',
  }
  await fill(ofFirst)
  await app.tap('common.nextStep')
  await app.tap('common.confirm') // the app asks about the company's name, since no licence was read
  await app.at(second)
  expect(app.requests('/nomall/agent/gen_bank')).toHaveLength(1)
  expect(app.sent(save)).toMatchObject({
    agreeProtocol: '1',
    add_merchant_type: '3',
    add_cert_type: 'CERTIFICATE_TYPE_2390',
    add_idcard_name: '韩梅梅',
    add_idcard_number: '33010019900101999X',
    add_idcard_validity: expect.stringMatching(/^20210101,2\d{7}$/) as string,
    add_license_number: '91330100MA2NEW000X',
    add_license_name: '新公司',
    add_license_pro: 'Guangdong',
    add_license_city: 'Guangzhou',
    add_license_area: 'Tianhe',
    add_license_street: '新路 100 号',
    add_settlement: '2',
    add_bankcard_title: 'Merchants Bank',
    add_bankcard_number: '6222000000000000005',
    add_bankcard_pro: 'Zhejiang',
    add_bankcard_city: 'Ningbo',
    add_bankcard_area: 'Haishu',
    add_branchcard_title: 'Merchants Bank Binjiang branch',
    add_bankcard_name: '新公司',
  })

  await choose('pages.personal.area', 'Guangdong')
  const ofSecond = {
    'pages.personal.merchantName': '新店 24',
    'common.addressDetail': '新路 200 号',
    'pages.market.phoneNumber': '13900000001',
    'pages.message.email': 'new@example.com',
  }
  await fill({ ...ofSecond, 'pages.login.code': '123456' })
  await app.tap('common.nextStep')
  await app.at(review)
  expect(app.sent(save)).toMatchObject({
    agreeProtocol: '2',
    add_idcard_name: '韩梅梅',
    add_agent_title: '新店 24',
    add_agent_pro: 'Guangdong',
    add_agent_city: 'Guangzhou',
    add_agent_area: 'Tianhe',
    add_agent_street: '新路 200 号',
    add_agent_mobile: '13900000001',
    add_agent_email: 'new@example.com',
  })
  await app.back()
  expect(app.value('pages.login.code')).toBe('') // each code is valid once

  const again = await open({ singles: app.world.singles })
  for (const text of ['Guangdong Guangzhou Tianhe', 'Zhejiang Ningbo Haishu', 'pages.personal.companyType3'])
    await again.see(text)
  for (const [row, text] of Object.entries(ofFirst)) expect(again.value(row)).toBe(text)
  await again.relaunch(second)
  await again.see('Guangdong Guangzhou Tianhe')
  await confirmChoice(again, 'pages.personal.area') // the picker opens at the stored region
  expect(again.shows('Guangdong Guangzhou Tianhe')).toBe(true)
  for (const [row, text] of Object.entries(ofSecond)) expect(again.value(row)).toBe(text)
})

it('asks for confirmation if a name differs from the one on the licence', async () => {
  const { singles } = makeWorld()
  Object.assign(singles[7]!.merchant, { add_merchant_type: 2, ...licence, add_settlement: 1 })
  const app = await open({ singles })
  await photographAndRead(app, '更换营业执照正面')
  await app.fill('pages.personal.companyName', '新公司')
  await app.tap('common.nextStep')
  await app.see('pages.personal.mismatchTip')
  await app.tap('common.change')
  await app.fill('pages.personal.companyName', 'Daily Fresh Store')
  await app.fill('pages.personal.idCardName', '李雷')
  await app.tap('common.nextStep')
  await app.see('pages.personal.mismatchTip1')
  expect(app.sent(save)).toBeUndefined()
  await app.tap('common.change')
  await app.fill('pages.personal.idCardName', 'Alex Wang')
  await app.tap('common.nextStep')
  await app.at(second)
})

it("doesn't blame the picture for a lost connection", async () => {
  const app = await open()
  app.hold(reading).lose()
  await photograph(app, '更换身份证正面')
  await app.see('own.papers.notRead')
  expect(app.canTap('更换身份证正面')).toBe(true)
})

it('lets the user fill in the rows of unreadable pictures', async () => {
  const pick = vi.fn(pickPicture)
  const app = await open({ as: 'newcomer', phone: { pickPicture: pick }, replies: { [reading]: () => refuse('') } })
  await photograph(app, 'pages.personal.idcardFront')
  await app.see('pages.personal.imgOrcFailTip')
  expect(pick).toHaveBeenCalledWith(expect.objectContaining({ maxBytes: 500_000 })) // the server reads no larger ones
  await photograph(app, 'pages.personal.idcardBack')
  await app.tap('common.nextStep')
  await app.see('pages.personal.idCardNameTip')
  await app.fill('pages.personal.idCardName', 'Alex Wang')
  await app.fill('pages.personal.idcardNumber', '33010019900101123X')
  await app.tap('components.select.startTime')
  await app.tap('common.confirm')
  await app.tap('pages.personal.longTerm')
  await photograph(app, 'pages.personal.bankCardFront')
  await app.tap('common.nextStep')
  await app.see('pages.personal.bankCardAccountTip')
  expect(app.value('pages.personal.bankCardAccount')).toBe('')
})

describe('the bank card', () => {
  const change = '更换银行卡正面'
  const read = (card_no: string, bank_name: string): Reply => ({ state: 1, data: { list: { card_no, bank_name } } })

  it('needs another branch if the bank changes', async () => {
    const app = await open()
    const late = app.hold(reading)
    await photograph(app, change)
    await app.see('tips.loading')
    expect(app.canTap('common.nextStep')).toBe(false)
    await app.tap('pages.personal.openOtherBank')
    await app.tap('Harbor Bank Binjiang branch')
    await app.at(first)
    await app.tap('pages.personal.openOtherBank')
    late.reply(read('6228480000000000019', '工商银行'))
    await app.tap('pages.personal.noted')
    await app.tap('Harbor Bank Binjiang branch')
    await app.at(first)
    await app.see('中国工商银行')
    await app.tap('common.nextStep')
    await app.see('pages.personal.openOtherBankTip')
    expect(app.sent(save)).toBeUndefined()
  })

  it('needs another picture if the kind of merchant changes', async () => {
    const app = await open()
    await confirmChoice(app, 'pages.personal.merchantType') // the same kind
    expect(app.canTap(change)).toBe(true)
    await app.tap('pages.personal.merchantType')
    await app.tap('pages.personal.governmentInstitutions')
    await app.tap('common.confirm')
    await app.see('pages.personal.companyType1')
    await photograph(app, 'pages.personal.businessLicenseFront1')
    await app.tap('pages.personal.noted')
    await app.tap('common.nextStep')
    await app.see('pages.personal.bankCardFrontTip')
    await photograph(app, 'pages.personal.bankLicense')
    await app.see('pages.personal.bankCardAccount')
    expect(app.value('pages.personal.bankCardAccount')).toBe('6222020200012345678')
  })
})

describe('a change on another phone', () => {
  const card = {
    add_bankcard: '/pictures/papers/back.svg',
    add_bankcard_number: '6228480000000000019',
    add_bankcard_title: 'Farmers Bank',
    add_branchcard_title: 'Farmers Bank Xihu branch',
  }
  const changeThere = (app: App, fields: object) => void Object.assign(app.world.singles[7]!.merchant, fields)

  it('is merged with the changes here, in every step', async () => {
    const app = await open()
    await app.fill('pages.personal.idCardName', '李雷')
    changeThere(app, card)
    await app.tap('common.nextStep')
    await app.at(second)
    expect(app.sent(save)).toMatchObject({ ...card, add_idcard_name: '李雷' })

    await app.fill('pages.message.email', 'li@example.com')
    await app.fill('pages.login.code', '123456')
    changeThere(app, { add_agent_mobile: '13900000001' })
    await app.tap('common.nextStep')
    await app.at(review)
    expect(app.sent(save)).toMatchObject({
      ...card,
      add_agent_mobile: '13900000001',
      add_agent_email: 'li@example.com',
    })

    await app.see('Farmers Bank')
    changeThere(app, { add_bankcard_title: 'Merchants Bank' })
    await submit(app)
    await app.see('own.request.changed')
    await app.see('Merchants Bank')
    await app.tap('common.submit')
    await app.at(result)
    expect(app.sent(save)).toMatchObject({ add_bankcard_title: 'Merchants Bank' })
  })

  it.each([
    ['whole bank card', card],
    ['region and the branch', { add_bankcard_city: 'Ningbo', add_branchcard_title: 'Harbor Bank Haishu branch' }],
  ])('replaces the %s, even if the user has chosen another branch', async (_, changed) => {
    const app = await open()
    await app.tap('pages.personal.openOtherBank')
    await app.tap('Harbor Bank Binjiang branch')
    await app.at(first)
    changeThere(app, changed)
    await app.tap('common.nextStep')
    await app.see('own.request.takenBack')
    await app.see(changed.add_branchcard_title)
    await app.tap('common.nextStep')
    await app.at(second)
    expect(app.sent(save)).toMatchObject(changed)
  })

  it("isn't mixed with a card whose picture is being uploaded", async () => {
    const read = { card_no: '6217000000000000007', bank_name: 'Harbor Bank' }
    const app = await open({ replies: { [reading]: () => ok({ list: read }) } })
    const late = app.hold('/nomall/wx/uploads')
    await photograph(app, '更换银行卡正面')
    changeThere(app, card)
    await app.relaunch(first)
    await app.see('Farmers Bank Xihu branch')
    late.reply({ state: 1, data: { list: '/new.jpg' } })
    await app.miss('Farmers Bank')
    await app.tap('pages.personal.openOtherBank')
    await app.tap('Harbor Bank Binjiang branch')
    await app.at(first)
    await app.tap('common.nextStep')
    await app.at(second)
    expect(app.sent(save)).toMatchObject({
      add_bankcard: '/new.jpg',
      add_bankcard_number: read.card_no,
      add_bankcard_title: read.bank_name,
    })
  })
})

describe('a draft', () => {
  it('is kept when the page closes, in both steps, until the user signs out', async () => {
    const app = await open()
    await app.fill('pages.personal.idCardName', '李雷')
    await app.relaunch(second)
    await app.fill('pages.message.email', 'li@example.com')
    await app.relaunch(first)
    await app.see('pages.personal.idCardName')
    expect(app.value('pages.personal.idCardName')).toBe('李雷')
    await app.relaunch(second)
    await app.see('pages.message.email')
    expect(app.value('pages.message.email')).toBe('li@example.com')
    expect(JSON.stringify({ ...localStorage, ...sessionStorage })).not.toMatch(/李雷|li@example/)
    await app.relaunch('pages/index/index')
    expect(hasUnsaved()).toBe(true) // the browser asks before the draft is lost
    await app.tap('pages.login.changeAccount')
    expect(hasUnsaved()).toBe(false)
    await app.fill('pages.login.pleaseFillInAccount', 'demo')
    await app.fill('pages.login.pleaseFillInPassword', 'secret1')
    await app.tap('pages.login.signIn')
    await app.at('pages/index/index')
    await app.relaunch(first)
    await app.see('pages.personal.idCardName')
    expect(app.value('pages.personal.idCardName')).toBe('Alex Wang')
  })

  it.each([
    { page: first, field: 'pages.personal.bankCardAccount', name: 'add_bankcard_number' },
    { page: second, field: 'pages.market.phoneNumber', name: 'add_agent_mobile' },
  ] as const)(
    'keeps an old value that the user has put back after a lost reply: $name',
    async ({ page, field, name }) => {
      const app = await open({}, page)
      await app.see(field)
      const former = app.value(field)!
      await app.fill(field, `${former}9`)
      if (page === second) await app.fill('pages.login.code', '123456')
      const late = app.hold(save)
      await app.tap('common.nextStep')
      Object.assign(app.world.singles[7]!.merchant, { [name]: app.sent(save)![name] })
      late.lose()
      await app.see('own.request.stored')
      await app.fill(field, former)
      await app.relaunch(page)
      await app.tap('common.nextStep')
      await expect.poll(() => app.requests(save)).toHaveLength(2)
      expect(app.sent(save)![name]).toBe(former)
    },
  )

  it("is kept if it couldn't be sent, and isn't sent without the stored record", async () => {
    const app = await open({ replies: { '/nomall/agent/agent_info': () => new Response('<h1>', { status: 502 }) } })
    await app.see('tips.loadFail')
    expect(app.shows('common.nextStep')).toBe(false)

    const other = await open()
    await other.fill('pages.personal.idCardName', '李雷')
    other.hold('/nomall/agent/agent_info').lose()
    await other.tap('common.nextStep')
    await other.see('own.request.notSaved')
    expect(other.sent(save)).toBeUndefined()
    other.hold(save).reply(refuse('no'))
    await other.tap('common.nextStep')
    await other.see('pages.personal.checkInfoTip')
    expect(other.value('pages.personal.idCardName')).toBe('李雷')
  })

  it('is kept if the user changes a picture after saving, and leaves during the upload', async () => {
    const app = await open()
    await app.tap('common.nextStep')
    await app.at(second)
    await app.back()
    await app.at(first)
    const late = app.hold('/nomall/wx/uploads')
    await photograph(app, '更换身份证正面')
    await app.relaunch('pages/index/index')
    late.reply({ state: 1, data: { list: '/new.jpg' } })
    await app.settled()
    await app.relaunch(first)
    await app.tap('common.nextStep')
    await app.at(second)
    expect(app.sent(save)).toMatchObject({ add_idcard_front: '/new.jpg' })
  })

  it("isn't sent if the server suddenly returns no record", async () => {
    const app = await open()
    await app.see('pages.personal.idCardName')
    app.hold('/nomall/agent/agent_info').reply(refuse(''))
    await app.tap('common.nextStep')
    await app.see('own.request.notSaved')
    expect(app.sent(save)).toBeUndefined()
  })

  it('is sent once, even if the form is reopened meanwhile', async () => {
    const app = await open()
    await app.relaunch('pages/index/index')
    await app.relaunch(first)
    const late = app.hold(save)
    await app.tap('common.nextStep')
    await app.relaunch(first)
    await app.see('pages.personal.idCardName')
    expect(app.canTap('common.nextStep')).toBe(false)
    late.reply(ok())
    await app.see('tips.operateSuccess')
    await app.at(first)
    expect(app.requests(save)).toHaveLength(1)
  })
})

it.each([first, second, review] as const)('explains on %s that the record is hidden from clerks', async page => {
  const app = await openApp(page, { as: 'clerk' })
  await app.see('tips.loadFail')
  await app.see('This is for the operator’s own account only')
})

it.each([first, second, review] as const)("doesn't let a sub-account send anything from %s", async page => {
  const readable = ({ world }: Context) => ({ state: 1, data: { list: world.singles[7]!.merchant } })
  const app = await openApp(page, { ...withRights(1), replies: { '/nomall/agent/agent_info': readable } })
  await app.see('Zhejiang')
  expect([app.canTap('common.nextStep'), app.canTap('common.submit')]).toEqual([false, false])
})
