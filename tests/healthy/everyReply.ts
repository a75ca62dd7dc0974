// The platform's server may return "nothing" in several forms, and ids, codes or counts as texts or numbers. In each form, every
// page must open, and saving it unchanged must send the same values.
import { afterAll, beforeAll, expect, it } from 'vitest'
import { openApp } from '@kit'
import { isNothing } from '@/api/oddReplies'
import { isRecord } from '@/domain/records'
import { t } from '@/language'
import { entries } from '@/navigation/pageStack'
import type { PageAddress, PagePath } from '@/navigation/pages'
import { addresses, textOfEmptyPage, queries, visitors } from '../fits/everyPage'

/** Returns another form of a field's value. */
type Change = (value: unknown, name?: string) => unknown
export const leftOut = Symbol('left out')
/** References in which 0 means none. */
const mayBeNone = /^(machine_(group|place|customer)_id|machine_scan_pic|master_cate|coll_cate_id|picture_source_id)$/
/** Licences become null instead of missing. If a reply lacks one, the save rightly sends less than usual. */
const isNeverLeftOut = (name: string) => /^agent_(job|ws)_pic$/.test(name)

/** Applies `change` to each text, number and "nothing", at any depth. */
function changed(value: unknown, change: Change, at?: string): unknown {
  if (isNothing(value)) return change(value, at)
  if (Array.isArray(value)) return value.map(one => changed(one, change))
  if (!isRecord(value)) return change(value, at)
  return Object.fromEntries(
    Object.entries(value).flatMap(([name, one]) => {
      const now = changed(mayBeNone.test(name) && !Number(one) ? null : one, change, name)
      return now === leftOut && !isNeverLeftOut(name) ? [] : [[name, now === leftOut ? null : now]]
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

const saveButton = () =>
  [...document.querySelectorAll<HTMLButtonElement>('.page:not(.under) .page-foot button:enabled')].find(button =>
    [t('common.confirm'), t('common.save')].includes(button.innerText.trim()),
  )
const operations = import.meta.glob<string>('../../src/api/*.ts', { eager: true, query: '?raw', import: 'default' })
const source = Object.values(operations).join('\n')
/** The paths that change something. */
const changing = new Set(
  [...source.matchAll(/\b(?:post|put)\(\s*(?:'([^']+)'|(\w+))/g)].map(
    ([, path, name]) => path ?? new RegExp(`const ${name} = '([^']+)'`).exec(source)?.[1],
  ),
)
/** Equates ids as texts and numbers, and amounts with and without decimals. */
const plain = (field: unknown) => Number(field) || JSON.stringify(field).replace(/(id\\?":)\\?"(\d+)\\?"/g, '$1$2')

/** Opens a page, saves it unchanged, and returns what was sent. */
async function use(address: PageAddress, change?: Change) {
  form = change
  const app = await openApp(`/${address}?${queries[address] ?? ''}` as PagePath, { as: visitors[address] })
  /** Waits until no request is in flight. One may lead to the next. */
  const calm = async () => {
    for (let last = -1; last !== app.requests().length; await app.settled()) last = app.requests().length
  }
  await expect.poll(() => entries.at(-1)?.address).toBe(address)
  await calm()
  await expect.poll(textOfEmptyPage, { message: 'the page shows no content' }).toBeUndefined()
  await calm()
  const before = app.requests().length
  const button = saveButton()
  button?.click()
  await calm()
  if (button) [...document.querySelectorAll<HTMLElement>('[role=alertdialog] button')].at(-1)?.click()
  await calm()
  const told = ({ path, fields }: { path: string; fields: object }) => [
    path,
    ...Object.entries(fields).map(([name, field]) => [name, plain(field)]),
  ]
  const requests = app.requests()
  // Some of these paths also read. How often depends on how long the question was open.
  const read = new Set(requests.slice(0, before).map(one => JSON.stringify(told(one))))
  const sent = requests.slice(before).filter(({ path }) => changing.has(path))
  return button && sent.map(told).filter(one => !read.has(JSON.stringify(one)))
}

/** The page must open, and save the same, if replies lack the field. */
export const opensWithout = async (address: PageAddress, field: string) =>
  expect(await use(address, (value, name) => (name === field ? leftOut : value))).toEqual(await use(address))

/** Called from one file per form of the replies: files run in parallel. */
export function everyPageReads(change: Change) {
  const saved: PageAddress[] = []
  it.each(addresses)('%s opens, and saves the same as with the usual replies', async address => {
    const sent = await use(address, change)
    if (!sent?.length) return
    expect(sent).toEqual(await use(address))
    saved.push(address)
  })
  it('some of these pages have saved something', () =>
    expect(saved).toContain('managementItem_2/setMachineMessage/setMachineMessage'))
}
