// Operators register for payments with one of several providers: the older one (`merchant`), the aggregator (`aggregated`), the
// second provider (`second`), or a regional one.
import { list, ok, singlesOf, refuse, type Answers } from '../answer'
import { pdf } from '../pdf'
import type { Singles } from '../records/account'
import type { Row } from '../table'

/** Fields of every request, which aren't saved. */
const common = ['agent_id', 'add_id', 'account_id', 'account_level', 'os']
/**
 * Without this, the account's ids would be saved as if they were form fields. `applied` would also
 * compare them when it looks for a repeated application.
 */
const given = (fields: Record<string, string>) =>
  Object.fromEntries(Object.entries(fields).filter(([name]) => !common.includes(name)))

/** Saves the request's fields in one of the records that `singlesOf` returns. */
const keep =
  (name: keyof Singles): Answers[string] =>
  context => {
    // Merges, so fields that the request doesn't send keep their values.
    Object.assign(singlesOf(context)[name], given(context.fields))
    return ok()
  }

/**
 * The one source of the region lists below, which differ in shape. Codes come from the position in
 * these arrays, so inserting or reordering an entry changes the codes of those after it.
 */
const regions = [
  {
    name: 'Zhejiang',
    cities: [
      { name: 'Hangzhou', areas: ['Xihu', 'Binjiang'] },
      { name: 'Ningbo', areas: ['Haishu'] },
    ],
  },
  {
    name: 'Guangdong',
    cities: [
      { name: 'Guangzhou', areas: ['Tianhe', 'Yuexiu'] },
      { name: 'Shenzhen', areas: ['Nanshan'] },
    ],
  },
]
/** The payment aggregator's regions, which include a city that other lists lack. */
const regionsWith = (city: string) =>
  regions.map(({ name, cities }) => ({
    name,
    cities: name === 'Guangdong' ? [{ name: city, areas: [] }, ...cities] : cities,
  }))
/**
 * Numbers the names from `from`, as text. With 10, the provinces get '10' and '11'. Shenzhen, the
 * second city of the second province, gets '201', and its area Nanshan '2010'. Cities are 10 apart
 * in the area codes, so an eleventh area would repeat a code of the next city.
 */
const choices = (names: string[], from: number) => names.map((label, n) => ({ label, value: String(from + n) }))
/**
 * Turns pairs into an object with the names as keys. If a name occurs twice, the last one wins.
 */
const byName = <T>(names: [string, T][]) => Object.fromEntries(names)

const banks = ['Harbor Bank', 'Farmers Bank', 'Merchants Bank']

/** The results of text recognition, by kind of picture. */
const recognised: Record<string, object> = {
  1: { name: 'Alex Wang', id: '330100199001011234', start_date: '20200101', end_date: '长期' },
  2: { card_no: '6222020200012345678', bank_name: 'Harbor Bank' },
  3: {
    bizlicense_no: '91330100MA2ABCDE0X',
    bizlicense_shopname: 'Daily Fresh Store',
    bizlicense_username: 'Alex Wang',
  },
}
/** Bank branches without a known interbank number. */
const withoutCode = /High-Tech Zone branch$|^$/
/** Pictures in which nothing can be read. */
const unreadable = /\.gif$/i

/** The aggregator's fields for documents, by `picture_type`. */
const papers: Record<string, string> = {
  '01': 'agent_adapay_license',
  '02': 'agent_adapay_front',
  '03': 'agent_adapay_back',
  '04': 'agent_adapay_store',
  '05': 'agent_adapay_bank',
  '99': 'agent_adapay_room',
}
/** The aggregator's fields from later steps of a registration. They stay if the first step is sent again. */
const ofSettlement = /^(mer_type|(province|city|district)_code_name|agent_adapay_(store|room)|opened|is_submitted)$/
/** Reviews are immediate, but never end for merchants with "review" in their name. */
const slowReview = /review/i
/**
 * A merchant without a short name isn't slow, because the missing value becomes the text
 * "undefined", which doesn't match.
 */
const isSlow = ({ aggregated }: Singles) => slowReview.test(String(aggregated.mer_short_name))
/** Saves an application. Refuses one that changes nothing. */
function applied(record: Row, fields: Row) {
  // Must be worked out before the assignment, after which every field would match. An application
  // without any fields counts as repeated too.
  const isRepeated = Object.entries(fields).every(([name, value]) => record[name] === value)
  Object.assign(record, fields)
  return isRepeated ? refuse('重复操作') : ok()
}

/** A web page outside the app, such as the second provider's. */
const played = (what: string, body: string) =>
  new Response(
    `<!doctype html><meta name="viewport" content="width=device-width"><title>${what}</title>
<style>body, button { font: 16px/1.5 system-ui } button { margin: 8px 8px 0 0; padding: 12px }</style>
<h1>${what}, as the example plays it</h1>
${body}`,
    { headers: { 'Content-Type': 'text/html; charset=utf-8' } },
  )
/**
 * The form has no action, so its buttons post to the address of the page itself, and
 * `/pay/register` handles both the visit and the choice. State 0 or NaN shows the form without a
 * result, 2 reports success and other states a refusal.
 */
const registrationForm = (agent: number, state: number) =>
  played(
    'The second provider',
    `${state ? `<p>${state === 2 ? 'Registered' : 'Refused'}. Go back to the app.` : ''}
<form method="post"><input type="hidden" name="agent" value="${agent}">
<button name="state" value="2">Register</button><button name="state" value="1">Be refused</button></form>`,
  )

/** The only SMS code that is refused. */
const wrongCode = '000000'

/**
 * The answers share the records that `singlesOf` returns for the request. Each registration fills
 * its own record there and, on success, marks it as open, in most cases on `operator`. Since some
 * steps replace `merchant` or `aggregated` with a new object, hold on to the parent, as `mine`
 * does, when a record is needed after such a step.
 */
export const merchantAnswers: Answers = {
  '/static/cityData/province.json': () => ({
    code: 1,
    data: choices(
      regions.map(one => one.name),
      10,
    ),
  }),
  '/static/cityData/city.json': () => ({
    code: 1,
    data: regions.map((province, n) =>
      choices(
        province.cities.map(one => one.name),
        100 * (n + 1),
      ),
    ),
  }),
  '/static/cityData/area.json': () => ({
    code: 1,
    data: regions.map((province, n) => province.cities.map((city, m) => choices(city.areas, 1000 * (n + 1) + 10 * m))),
  }),
  '/bank.json': () => ({ bank: banks.map(bankName => ({ bankName })) }),
  '/adapay_open.json': () =>
    Response.json(
      regionsWith('Dongguan').map(({ name, cities }) => ({
        title: name,
        cities: cities.map(city => ({ title: city.name })),
      })),
    ),
  '/adapay_pro.json': () =>
    `var threeSelectData =${JSON.stringify(
      byName(
        regionsWith('Foshan').map(province => [
          province.name,
          {
            val: '1',
            items: byName(
              province.cities.map(city => [
                city.name,
                { val: '2', items: byName(city.areas.map(area => [area, '3'])) },
              ]),
            ),
          },
        ]),
      ),
    )}`,

  '/network/CertificateAuthorization.doc': () =>
    new Response('Power of attorney', { headers: { 'Content-Type': 'application/msword' } }),

  '/business_register.docx': () =>
    new Response(
      '<!doctype html><meta charset="utf-8"><h1>How to register as a WeChat merchant</h1><p>1. Scan the code. 2. Verify. 3. Link the service provider.',
      {
        headers: { 'Content-Type': 'text/html' }, // browsers then display it, although its path ends in .docx
      },
    ),
  '/business_ali_register.pdf': () => pdf('How to register as an Alipay merchant', '1. Scan the code.', '2. Verify.'),
  '/tolvoImg/pdf/Adapay.pdf': () => pdf('Which payment region is yours?', 'The one where your bank account is.'),

  /** A step of the registration with the older provider. Step 3 is the last. */
  '/nomall/agent/agent_add': context => {
    const mine = singlesOf(context)
    // The step and both codes are taken out here, so they steer the request without being saved.
    const { agreeProtocol: step, code, bkCode, ...record } = given(context.fields)
    // The checks come before the record is replaced, so a refused step leaves the earlier data as
    // it was.
    if (step === '2' && code === wrongCode) return refuse('验证失败：手机号码错误或者验证码错误或者验证码过期')
    // A missing branch name counts as empty, which `withoutCode` matches as well. Sending `bkCode`
    // skips the check, so the applicant can get past this refusal by entering the number.
    if (step === '3' && !bkCode && withoutCode.test(record.add_branchcard_title ?? ''))
      return refuse('No interbank number was found for this branch, please enter it', 10)
    // Only fields without the prefix `add_` survive a step. The others are replaced by what this
    // step sends, so a step has to repeat the `add_` fields of earlier ones to keep them.
    const ofWallet = Object.entries(mine.merchant).filter(([name]) => !name.startsWith('add_'))
    mine.merchant = { ...Object.fromEntries(ofWallet), ...record }
    // Earlier steps only save; the operator's status changes after step 3.
    if (step !== '3') return ok()
    // The data is already saved here, but the operator isn't marked as registered.
    if (slowReview.test(record.add_agent_title ?? '')) return refuse('已接收,待审核')
    Object.assign(mine.operator, { pay_type: 'cn', agent_entry_status: 1, agent_adapay_status: 1 })
    return ok()
  },
  '/nomall/agent/index': ({ fields }) => {
    // An unknown kind of picture gets the same refusal as an unreadable one. The result depends on
    // the kind alone, not on the picture's content.
    const read = recognised[fields.req_type ?? '']
    return read && !unreadable.test(fields.img ?? '') ? list(read) : refuse('Nothing could be read')
  },
  '/nomall/agent/get_verify_code': () => ok(),
  '/nomall/agent/idcard_update': keep('merchant'),
  '/nomall/agent/bankcard_update': context => {
    // Stores the two values under the names that `agent_add` uses and leaves the rest of the
    // record alone.
    Object.assign(singlesOf(context).merchant, {
      add_bankcard_number: context.fields.updateAccountNo,
      add_bankcard_name: context.fields.updateAccountName,
    })
    return ok()
  },
  '/nomall/agent/gen_bank': () => list(banks.map(bank_name => ({ bank_name }))),
  '/nomall/agent/gen_bank_address': ({ fields }) =>
    list(
      ['Xihu branch', 'Binjiang branch', 'High-Tech Zone branch'].map(branch => ({
        name: `${fields.bank_name ?? ''} ${branch}`,
      })),
    ),
  '/nomall/agent/getBankCode': ({ fields }) =>
    list({ bank_code: withoutCode.test(fields.add_branchcard_title ?? '') ? '' : '102331000012' }),

  '/adapay/merchant/getLicence': context => list(singlesOf(context).aggregated),
  '/adapay/merchant/accountgFind': context => {
    const mine = singlesOf(context)
    // Type 1 asks about the first step, which is known by its phone number; other types ask about
    // the settlement, known by `mer_type`. If that step wasn't sent yet, nothing can be under
    // review and the reply is a plain success.
    const sent = context.fields.type === '1' ? mine.aggregated.usr_phone : mine.aggregated.mer_type
    return sent && isSlow(mine) ? refuse('Under review', 2) : ok()
  },
  '/adapay/merchant/accountOpening': context => {
    const mine = singlesOf(context)
    const fields = given(context.fields)
    // Sending the first step again starts its fields afresh: a field missing from the new request
    // disappears, unless `ofSettlement` matches it. `opened`, for example, stays.
    const kept = Object.entries(mine.aggregated).filter(([name]) => ofSettlement.test(name))
    // Has to run before the record is replaced, as it compares the request with the old values.
    // The replacement follows even when the application is refused as repeated; the sent values
    // are then the same as before.
    const answer = applied(mine.aggregated, fields)
    mine.aggregated = { ...Object.fromEntries(kept), ...fields }
    return answer
  },
  '/adapay/merchant/settleIn': context => applied(singlesOf(context).aggregated, given(context.fields)),
  '/adapay/merchant/addLicence': context => {
    const { aggregated } = singlesOf(context)
    // Only slow merchants get this mark, from `submitLicence`. The others can still replace
    // documents after submitting.
    if (aggregated.is_submitted) return refuse('操作失败：商户基础数据的当前审核状态是P,不允许上传材料')
    // The type decides the field: '04' stores the path in `agent_adapay_store`. A second picture
    // of the same type replaces the first.
    aggregated[papers[context.fields.picture_type ?? ''] ?? ''] = context.fields.picture_path
    return ok()
  },
  '/adapay/merchant/submitLicence': context => {
    const mine = singlesOf(context)
    // A slow merchant is only marked as submitted and keeps his old status. For the others, the
    // chained assignment opens the account in both records, so that they agree.
    if (isSlow(mine)) mine.aggregated.is_submitted = true
    else mine.operator.agent_adapay_status = mine.merchant.agent_adapay_status = 1
    return ok()
  },
  '/adapay/merchant/settleInDiy': context => {
    // Created on first use and kept in the record, so each style is remembered. Sending a style
    // again finds it already true, and `applied` refuses it as repeated.
    const opened = (singlesOf(context).aggregated.opened ??= {}) as Row
    return applied(opened, { [context.fields.style ?? '']: true })
  },

  '/new_admin/huifu/find': context => list(singlesOf(context).second),
  '/new_admin/huifu/create': context => {
    // Sets the state back to 0, so the outcome is open again until a button on the provider's page
    // is pressed.
    Object.assign(singlesOf(context).second, { mobile: context.fields.mobile, state: 0 })
    // The link carries the agent's id, because `/pay/register` finds the record by this id and not
    // by the account. The request must come with an account.
    return list(`${context.origin}/pay/register?agent=${context.account!.record.agent_id}`)
  },
  '/pay/register': ({ fields, world }) => {
    // Records are kept by the agent's number. A link without a known one is refused.
    const second = world.singles[Number(fields.agent)]?.second
    if (!second) return refuse('This link is no longer valid')
    // The first visit sends no state, which gives NaN and so changes nothing below.
    const state = Number(fields.state)
    // A refusal empties `huifu_id`; a registration builds it from the agent, padded to 8 digits:
    // agent 42 gets 6666000100000042.
    if (state)
      Object.assign(second, { state, huifu_id: state === 2 ? `66660001${fields.agent!.padStart(8, '0')}` : '' })
    return registrationForm(Number(fields.agent), state)
  },
  '/agent_2/w_sign.html': () =>
    played(
      'The signing of the agreement',
      '<p>On the platform, operators sign their agreement here. Nothing to do in the example.',
    ),
  '/pay/Malaysia/getConfigMalaysia': context => ok(singlesOf(context).malaysia),
  '/pay/Malaysia/configMalaysia': context => {
    // The operator is marked as open at once, with no review, and `keep` then saves the form in
    // its own record.
    Object.assign(singlesOf(context).operator, { pay_type: 'MYR', agent_adapay_status: 1 })
    return keep('malaysia')(context)
  },
  '/nomall/agent/macao_agent_add': context => {
    const { fields } = context
    // Arrives as JSON text and is stored as an object, or an empty one if it's missing. Parsing
    // comes before the assignment, so malformed text throws while the operator is still unchanged.
    const bocmacau = JSON.parse(fields.bocmacau ?? '{}') as unknown
    Object.assign(singlesOf(context).operator, { pay_type: fields.pay_type, bocmacau, agent_entry_status: 1 })
    return ok()
  },

  '/new_admin/config/list': context => list(singlesOf(context).promotion),
  '/new_admin/config/update': keep('promotion'),
}
