// Changes every control of an editor once, as a user could, and tells what shows. A story saves then, opens the editor again
// and finds the same: a control without any effect shows what it did before.
import { expect, vi } from 'vitest'
import { openApp, type Story } from '@kit'
import { t, type TextKey } from '@/language'
import type { PagePath } from '@/navigation/pages'
import { inLanguage } from './screen'
import type { World } from '../stand-in/world'

type Field = HTMLInputElement | HTMLTextAreaElement
/** The first wheel has to be loaded. */
const patience = { timeout: 10_000, interval: 20 }
const page = () => document.querySelector('.page:not(.under)')!
const tabs = () => [...page().querySelectorAll<HTMLElement>('[role=tab]')]
const frame = () => new Promise(resolve => requestAnimationFrame(resolve))
const textOf = (element: Element | null | undefined) =>
  (element?.textContent ?? '')
    .replace(/\u00AD/g, '')
    .replace(/\s+/g, ' ')
    .trim()

/** An end of a range, which has its own button. */
const isEnd = (element: Element) => element.matches('.moment')
const isPicked = (element: Element) => element.matches('.form-row') || isEnd(element)
/** Its least is its most, or there is no other option, as long as nothing else is changed. */
const isFixed = (element: HTMLElement) =>
  groupOf(element)
    ? !otherOption(element)
    : Boolean(element.closest('.number-box')) && !element.closest('.number-box')!.querySelector('button:enabled')
const isTicked = (element: Element) => element.matches('[type=checkbox], [type=radio]')

/** What a control is called, with what stands around it. */
function nameOf(element: HTMLElement): string {
  const ids = element.getAttribute('aria-labelledby')?.split(' ') ?? []
  const own = [...ids.map(id => document.getElementById(id)), ...((element as Field).labels ?? [])].map(textOf)
  const row = textOf(element.closest('.form-row')?.querySelector('.form-title'))
  return [...new Set([row, isEnd(element) ? '' : element.ariaLabel, ...own])].filter(Boolean).join(' ')
}

/** The controls that can be used now, by their names; those of one name are numbered. */
function controls(except: readonly string[]): Map<string, HTMLElement> {
  const found = new Map<string, HTMLElement>()
  const all = page().querySelectorAll<HTMLElement>('input, textarea, .moment, .form-row[role=button]')
  for (const element of all) {
    const name = nameOf(element)
    if (element.matches(':disabled, [readonly], [type=file]') || !element.checkVisibility()) continue
    if (except.some(text => name.includes(inLanguage(text)))) continue
    let place = 1
    while (found.has(`${name} ${place}`)) place++
    found.set(`${name} ${place}`, element)
  }
  return found
}
function valueOf(element: HTMLElement): string {
  if (isPicked(element)) return textOf(element.querySelector('.form-entry') ?? element)
  return isTicked(element) ? String((element as HTMLInputElement).checked) : (element as Field).value
}

/** Of several options one is enough. */
const groupOf = (element: HTMLElement) => (element.matches('[type=radio]') ? (element as Field).name : undefined)
const otherOption = (element: HTMLElement) =>
  page().querySelector<HTMLElement>(`[name="${groupOf(element)!}"]:not(:checked)`)

async function type(field: Field, text: string) {
  field.focus()
  const { set } = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field) as Field, 'value')!
  set!.call(field, text)
  field.dispatchEvent(new Event('input', { bubbles: true }))
  field.dispatchEvent(new Event('change', { bubbles: true }))
  field.blur()
  await frame()
}
/** One more, or one less where there is no more; of what is no number one letter more. */
async function typeOther(field: Field) {
  const before = field.value
  if (field.type === 'color') return type(field, '#123456')
  if (field instanceof HTMLInputElement && field.type === 'range') return type(field, field.min)
  if (!field.matches('.num')) return type(field, `${before}9`)
  await type(field, String(Number(before) + 1))
  if (field.value === before) await type(field, String(Number(before) - 1))
}
/** Another row of the wheel that opens; false: it has only one. */
async function pickOther(row: HTMLElement): Promise<boolean> {
  row.click()
  const wheel = await vi.waitFor(() => {
    const found = document.querySelector<HTMLElement>('body > .mask:not([class*="-leave-"]) .wheel')
    if (!found) throw new Error(`"${nameOf(row)}" opens no wheel`)
    return found
  }, patience)
  await frame()
  const hasOthers = wheel.querySelectorAll('[role=option]').length > 1
  const key = wheel.querySelector('[role=option]:last-child')?.matches('[aria-selected=true]') ? 'ArrowUp' : 'ArrowDown'
  wheel.dispatchEvent(new KeyboardEvent('keydown', { key }))
  // The last end is to stand behind the first one.
  if (row.matches('.moment:last-child')) wheel.dispatchEvent(new KeyboardEvent('keydown', { key }))
  document.querySelector<HTMLElement>('.wheel-confirm')!.click()
  await vi.waitFor(() => expect(document.querySelector('.wheel')).toBeNull(), patience)
  return hasOthers
}

/** Runs behind each tab of the page, and once where it has none. */
async function behindEachTab(run: (tab: string) => Promise<void> | void) {
  if (!tabs().length) return run('')
  for (const tab of tabs()) {
    tab.click()
    await frame()
    await run(`${textOf(tab)} · `)
  }
}

interface Editing extends Story, Partial<World> {
  /** Texts of controls that are left alone: they lead elsewhere, or aren't stored. */
  except?: readonly string[]
  /** What is tapped on the page to which a row leads, by the row's title. */
  elsewhere?: Readonly<Record<string, readonly string[]>>
  /** Names of pictures that are changed, too. */
  pictures?: readonly TextKey[]
  /** What its button says. */
  button?: string
  /** What the page says once it was saved. */
  says?: string
  /** What else is changed. */
  before?: (app: Awaited<ReturnType<typeof openApp>>) => Promise<unknown>
}

/** Changes every control of an editor, saves, opens it again and compares what it shows with what was chosen. */
export async function keepsEveryControl(
  address: PagePath,
  {
    except = [],
    elsewhere = {},
    pictures = [],
    button = 'common.confirm',
    says = 'tips.operateSuccess',
    before,
    ...story
  }: Editing = {},
): Promise<void> {
  const app = await openApp(address, { phone: { pickPicture: async () => new File(['x'], 'a.png') }, ...story })
  const isReady = () => expect.poll(() => app.canTap(button)).toBe(true)
  const shown = async () => {
    const values: Record<string, string> = {}
    await behindEachTab(tab => {
      for (const [name, element] of controls(except)) values[tab + name] = valueOf(element)
    })
    return values
  }
  await isReady()

  const same: string[] = []
  await behindEachTab(async tab => {
    const done = new Set<string>()
    for (;;) {
      const next = [...controls(except)].find(
        ([name, element]) => !done.has(groupOf(element) ?? name) && !isFixed(element),
      )
      if (!next) return
      const name = next[0]
      const element = (groupOf(next[1]) && otherOption(next[1])) || next[1]
      done.add(groupOf(element) ?? name)
      const was = valueOf(element)
      const leads = Object.keys(elsewhere).find(title => name.startsWith(`${inLanguage(title)} `))
      if (leads) for (const text of [leads, ...elsewhere[leads]!]) await app.tap(text)
      else if (isPicked(element)) {
        if (!(await pickOther(element))) continue
      } else if (isTicked(element)) element.click()
      else await typeOther(element as Field)
      await frame()
      if (valueOf(element) === was) same.push(tab + name)
    }
  })
  expect(same, 'these can not be changed').toEqual([])
  for (const picture of pictures) {
    await app.tap(t('own.pictureSlot.change', [t(picture)]))
    await app.tap('pages.advertisement.selectFromAlbum')
  }
  await before?.(app)
  const chosen = await shown()
  expect(Object.keys(chosen).length).toBeGreaterThan(0)

  await app.tap(button)
  if (app.shows('common.cancel')) await app.tap('common.confirm')
  await app.see(says)
  await app.relaunch(address)
  await isReady()
  expect(await shown()).toEqual(chosen)
}
