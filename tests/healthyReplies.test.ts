// The platform's server is known by its description alone. It may write "nothing" in several ways, and an id, a code or a count as
// a text or as a number: each page opens all the same, and what is saved without a change is what always is.
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { isNothing } from '@/api/oddReplies'
import { isRecord } from '@/domain/records'
import { t } from '@/language'
import { entries } from '@/navigation/pageStack'
import type { PageAddress, PagePath } from '@/navigation/pages'
import { addresses, emptyFace, queries, visitors } from './fits/everyPage'

type Change = (value: unknown) => unknown
const left = Symbol('left out')
/** What a record belongs to or shows, of which 0 is none. */
const mayBeNone = /^(machine_(group|place|customer)_id|machine_scan_pic|master_cate|coll_cate_id|picture_source_id)$/
/** A licence that a reply leaves out was not read: a save would delete it. */
const isTold = (name: string) => /^agent_(job|ws)_pic$/.test(name)

/** Each value that isn't made of others, and each nothing, in another form. */
function changed(value: unknown, change: Change): unknown {
  if (isNothing(value)) return change(value)
  if (Array.isArray(value)) return value.map(one => changed(one, change))
  if (!isRecord(value)) return change(value)
  return Object.fromEntries(
    Object.entries(value).flatMap(([name, one]) => {
      const now = changed(mayBeNone.test(name) && !Number(one) ? null : one, change)
      return now === left && !isTold(name) ? [] : [[name, now === left ? null : now]]
    }),
  )
}
const isPlainNumber = (value: unknown) => typeof value === 'string' && /^[1-9]\d{0,14}$/.test(value)
const variants: Record<string, Change> = {
  'null for nothing, texts for numbers': value =>
    isNothing(value) ? null : typeof value === 'number' ? String(value) : value,
  'nothing left out, numbers for texts': value =>
    isNothing(value) ? left : isPlainNumber(value) ? Number(value) : value,
  'an empty text for nothing, a record without fields for an empty list': value =>
    Array.isArray(value) ? {} : isNothing(value) ? '' : value,
}

const fetchOfKit = window.fetch
let form: Change | undefined
beforeAll(() => {
  window.fetch = async (input, init) => {
    const reply = await fetchOfKit(input, init)
    const address = new URL(input instanceof Request ? input.url : input, location.href)
    if (!form || !reply.headers.get('Content-Type')?.includes('json') || address.pathname.endsWith('.json'))
      return reply
    const body = (await reply.json()) as Record<string, unknown>
    const now = 'state' in body ? { ...body, data: changed(body.data, form) } : changed(body, form)
    return Response.json(now)
  }
})
afterAll(() => void (window.fetch = fetchOfKit))

/** The button that saves what the page holds, if it has one. */
const saver = () =>
  [...document.querySelectorAll<HTMLButtonElement>('.page:not(.under) .page-foot button:enabled')].find(button =>
    [t('common.confirm'), t('common.save')].includes(button.innerText.trim()),
  )
/** Ids are the same as numbers and as texts, and an amount with decimals the same as without. */
const plain = (field: unknown) => Number(field) || JSON.stringify(field).replace(/(id\\?":)\\?"(\d+)\\?"/g, '$1$2')

/** Opens a page and saves it as it is; gives what it says instead of what it is for, and what was sent. */
async function use(address: PageAddress, change?: Change) {
  form = change
  const app = await openApp(`/${address}?${queries[address] ?? ''}` as PagePath, { as: visitors[address] })
  /** One request may lead to the next. */
  const calm = async () => {
    for (let last = -1; last !== app.requests().length; await app.settled()) last = app.requests().length
  }
  await expect.poll(() => entries.at(-1)?.address).toBe(address)
  await calm()
  const says = emptyFace()
  const before = app.requests().length
  const button = saver()
  button?.click()
  await calm()
  if (button) [...document.querySelectorAll<HTMLElement>('[role=alertdialog] button')].at(-1)?.click()
  await calm()
  const sent = ({ path, fields }: { path: string; fields: object }) => [
    path,
    ...Object.entries(fields).map(([name, field]) => [name, plain(field)]),
  ]
  return { says, sent: button && app.requests().slice(before).map(sent) }
}
const usual = new Map<PageAddress, ReturnType<typeof use>>()

describe.each(Object.entries(variants))('%s', (_, variant) => {
  it.each(addresses)('%s', async address => {
    const { says, sent } = await use(address, variant)
    expect(says).toBeUndefined()
    if (!sent) return
    if (!usual.has(address)) usual.set(address, use(address))
    expect(sent).toEqual((await usual.get(address))!.sent)
  })
})

describe.each([null, '', [], {}, { list: null }, { list: '' }, { list: [] }, { list: {} }])(
  'who has %j yet',
  nothing => {
    const none = () => ({ state: 1, msg: '', data: nothing })
    it.each<[can: string, address: PagePath, path: string, as?: string]>([
      ['applies to the second provider', 'profile/dataFillIn/huifuData', '/new_admin/huifu/find', 'newcomer'],
      [
        'applies for the aggregated payment',
        'profile/dataFillIn/lusvekData',
        '/adapay/merchant/getLicence',
        'newcomer',
      ],
      ['applies with the older provider', 'profile/dataFillIn/dataFillIn', '/nomall/agent/agent_info', 'newcomer'],
      ['sets what referrals bring', 'managementItem_7/promotion/set', '/new_admin/config/list'],
      [
        'adds pictures of an installation',
        '/managementItem_5/machineFollow/follow?machine_code=860921043',
        '/new_admin/machine/progress_list',
      ],
      ['sees no sales', 'managementItem_1/revenueStatistics/revenueStatistics', '/new_admin/order/total'],
    ])('%s', async (_, address, path, as) => {
      form = undefined
      const app = await openApp(address, { as, replies: { [path]: none } })
      expect(app.requests(path)).not.toEqual([])
      expect([emptyFace(), app.shows('tips.loadFail')]).toEqual([undefined, false])
    })
    it('finds the way to his first registration', async () => {
      form = undefined
      const records = ['/new_admin/huifu/find', '/adapay/merchant/getLicence']
      const app = await openApp('profile/profile/profile', {
        as: 'newcomer',
        replies: Object.fromEntries(records.map(path => [path, none])),
      })
      await app.tap('pages.personal.myWallet')
      await app.at('profile/areaSelect/areaSelect')
    })
  },
)
