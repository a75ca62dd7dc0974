import { expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { refuse, type Context } from '../../../../stand-in/answer'
import { merchantAnswers } from '../../../../stand-in/answers/merchant'

const review = '/profile/dataFillIn/checkData?isSubmit=-1&pay_type=cn'
const pickPicture = async () => new File(['x'], 'card.jpg', { type: 'image/jpeg' })
const open = (setup: Setup = {}) => openApp(review, { phone: { pickPicture }, ...setup })

async function photograph(app: Awaited<ReturnType<typeof open>>, paper: string) {
  await app.tap(paper)
  await app.tap('pages.advertisement.takePhoto')
}

it('replaces an identity card, and reloads the review page', async () => {
  const app = await open()
  await app.tap('pages.personal.changeIdCardInfo')
  await app.tap('common.submit')
  await app.see('pages.personal.idcardFrontTip')
  await photograph(app, 'pages.personal.idcardFront')
  await photograph(app, 'pages.personal.idcardBack')
  await app.see('pages.personal.imgOrcSuccessTip')
  await app.tap('common.confirm')
  await app.see('330100199001011234')
  const reads = app.requests('/nomall/agent/agent_info').length
  await app.tap('common.submit')
  await app.see('tips.submitSuccess')
  const [front, back] = Object.keys(app.world.files)
  expect(app.sent('/nomall/agent/idcard_update')).toMatchObject({
    agent_id: '7',
    add_idcard_front: front,
    add_idcard_reverse: back,
    add_idcard_validity: '20200101,长期',
  })
  await app.at('profile/dataFillIn/checkData')
  await expect.poll(() => app.requests('/nomall/agent/agent_info').length).toBe(reads + 1)
  await app.tap('pages.personal.changeIdCardInfo')
  expect(app.canTap('更换身份证正面')).toBe(false)
})

it("shows the name and the number as read, and doesn't need them", async () => {
  const reads = merchantAnswers['/nomall/agent/index']!
  const back = (ask: Context) => (ask.fields.idcard_type === '1' ? reads(ask) : refuse(''))
  const app = await open({ replies: { '/nomall/agent/index': back } })
  await app.tap('pages.personal.changeIdCardInfo')
  await photograph(app, 'pages.personal.idcardBack')
  await photograph(app, 'pages.personal.idcardFront')
  await app.see('身份证姓名 –')
  await app.see('2020-01-01')
  await app.tap('common.submit')
  await app.see('tips.submitSuccess')
})

it('needs the days of an unreadable card', async () => {
  const app = await open({ replies: { '/nomall/agent/index': () => refuse('') } })
  await app.tap('pages.personal.changeIdCardInfo')
  await photograph(app, 'pages.personal.idcardFront')
  await photograph(app, 'pages.personal.idcardBack')
  await app.tap('common.submit')
  await app.see('pages.personal.idcardExpiryDateTip')
  expect(app.sent('/nomall/agent/idcard_update')).toBeUndefined()
})

it('changes the settlement card, and looks up its interbank number', async () => {
  const app = await open()
  await app.tap('pages.personal.changeBankCardInfo')
  await photograph(app, 'pages.personal.authorization')
  await photograph(app, 'pages.personal.accountOpeningLicense')
  await app.fill('pages.personal.newBankCardNum', '6228 4800 0000 0000 019')
  await app.fill('pages.personal.openAccountUserName', '李雷')
  await app.tap('common.submit')
  await app.see('pages.personal.interbankNumberTip')
  await app.tap('common.get')
  await app.tap('pages.personal.openBank')
  await app.tap('Merchants Bank')
  await app.tap('pages.personal.openAccountRegion')
  await app.tap('common.confirm')
  await app.tap('pages.personal.openOtherBank')
  await app.tap('Merchants Bank Xihu branch')
  await app.tap('common.search')
  await app.tap('common.confirm')
  await app.at('profile/dataFillIn/changeBankCard')
  expect(app.value('pages.personal.newInterbankNumber')).toBe('102331000012')
  await app.tap('common.submit')
  await app.see('tips.submitSuccess')
  const [letter, permit] = Object.keys(app.world.files)
  expect(app.sent('/nomall/agent/bankcard_update')).toMatchObject({
    authorization: letter,
    accountOpening: permit,
    updateAccountNo: '6228480000000000019',
    updateBankCode: '102331000012',
    updateAccountName: '李雷',
  })
  await app.at('profile/dataFillIn/checkData')
  await app.see('6228480000000000019')
  await app.tap('pages.personal.changeBankCardInfo')
  expect(app.value('pages.personal.openAccountUserName')).toBe('')
})

it.each([
  ['changeIdCardInfo', '身份证反面', undefined],
  ['changeBankCardInfo', '授权书', 'pages.personal.openAccountUserName'],
] as const)('keeps photos and text when the page closes: %s', async (change, paper, field) => {
  const app = await open()
  await app.tap(`pages.personal.${change}`)
  await photograph(app, paper)
  if (field) await app.fill(field, '李雷')
  const kept = () => [app.canTap(`更换${paper}`), field && app.value(field)]
  const before = kept()
  expect(before).toEqual([true, field && '李雷'])
  await app.back()
  await app.tap(`pages.personal.${change}`)
  expect(kept()).toEqual(before)
})

it('downloads the template of the letter of authorization, and copies its link', async () => {
  const copied: string[] = []
  const copy = async (text: string) => Boolean(copied.push(text))
  const app = await open({ phone: { copy } })
  await app.tap('pages.personal.changeBankCardInfo')
  app.hold('/network/CertificateAuthorization.doc').reply(new Response('', { status: 404 }))
  await app.tap('pages.personal.downloadAuthorizationTemplate')
  await app.see('own.changeBankCard.downloadFail')
  await app.tap('pages.personal.downloadAuthorizationTemplate')
  await app.see('tips.downloadSuccess')
  await app.tap('common.copy')
  expect(copied).toEqual([expect.stringMatching(/\/network\/CertificateAuthorization\.doc$/)])
})
