// The platform's server is known by its description alone. It may write "nothing" in several ways, and an id, a code or a count as
// a text or as a number: each page opens all the same, and what is saved without a change is what always is.
import { afterAll, beforeAll, expect, it } from 'vitest'
import { openApp } from '@kit'
import { isNothing } from '@/api/oddReplies'
import { isRecord } from '@/domain/records'
import { t } from '@/language'
import { entries } from '@/navigation/pageStack'
import type { PageAddress, PagePath } from '@/navigation/pages'
import { addresses, emptyFace, queries, visitors } from '../fits/everyPage'

/** Given a value and the name of its field. */
type Change = (value: unknown, name?: string) => unknown
export const left = Symbol('left out')
/** What a record belongs to or shows, of which 0 is none. */
const mayBeNone = /^(machine_(group|place|customer)_id|machine_scan_pic|master_cate|coll_cate_id|picture_source_id)$/
/** A licence that a reply leaves out may be there: a save says nothing of it. */
const isTold = (name: string) => /^agent_(job|ws)_pic$/.test(name)

/** Each value that isn't made of others, and each nothing, in another form. */
function changed(value: unknown, change: Change, at?: string): unknown {
  if (isNothing(value)) return change(value, at)
  if (Array.isArray(value)) return value.map(one => changed(one, change))
  if (!isRecord(value)) return change(value, at)
  return Object.fromEntries(
    Object.entries(value).flatMap(([name, one]) => {
      const now = changed(mayBeNone.test(name) && !Number(one) ? null : one, change, name)
      return now === left && !isTold(name) ? [] : [[name, now === left ? null : now]]
    }),
  )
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
const operations = import.meta.glob<string>('../../src/api/*.ts', { eager: true, query: '?raw', import: 'default' })
const source = Object.values(operations).join('\n')
/** The paths on which something is changed. */
const changing = new Set(
  [...source.matchAll(/\b(?:post|put)\(\s*(?:'([^']+)'|(\w+))/g)].map(
    ([, path, name]) => path ?? new RegExp(`const ${name} = '([^']+)'`).exec(source)?.[1],
  ),
)
/** Ids are the same as numbers and as texts, and an amount with decimals the same as without. */
const plain = (field: unknown) => Number(field) || JSON.stringify(field).replace(/(id\\?":)\\?"(\d+)\\?"/g, '$1$2')

/** Opens a page and saves it as it is; gives what was sent. */
async function use(address: PageAddress, change?: Change) {
  form = change
  const app = await openApp(`/${address}?${queries[address] ?? ''}` as PagePath, { as: visitors[address] })
  /** One request may lead to the next. */
  const calm = async () => {
    for (let last = -1; last !== app.requests().length; await app.settled()) last = app.requests().length
  }
  await expect.poll(() => entries.at(-1)?.address).toBe(address)
  await calm()
  await expect.poll(emptyFace, { message: 'the page shows what it is for' }).toBeUndefined()
  await calm()
  const before = app.requests().length
  const button = saver()
  button?.click()
  await calm()
  if (button) [...document.querySelectorAll<HTMLElement>('[role=alertdialog] button')].at(-1)?.click()
  await calm()
  const told = ({ path, fields }: { path: string; fields: object }) => [
    path,
    ...Object.entries(fields).map(([name, field]) => [name, plain(field)]),
  ]
  const sent = app.requests().slice(before)
  return button && sent.filter(({ path }) => changing.has(path)).map(told)
}

/** A page goes by what it needs: it opens, and is saved alike, also when replies leave out another field. */
export const opensWithout = async (address: PageAddress, field: string) =>
  expect(await use(address, (value, name) => (name === field ? left : value))).toEqual(await use(address))

/** One file a form: they run side by side. */
export function everyPageReads(change: Change) {
  const saved: PageAddress[] = []
  it.each(addresses)('%s', async address => {
    const sent = await use(address, change)
    if (!sent?.length) return
    expect(sent).toEqual(await use(address))
    saved.push(address)
  })
  it('editors were saved', () => expect(saved).toContain('managementItem_2/setMachineMessage/setMachineMessage'))
}
