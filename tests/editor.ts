// Changes the controls of an editor as a user would, and reads their values.
import { expect, vi } from 'vitest'
import { openApp, type app, type Setup } from '@kit'
import { imgUrl } from '@/deployment'
import type { PagePath } from '@/navigation/pages'
import { clearNotices } from '@/ui/notice'
import { frame } from './frames'
import { inLanguage } from './screen'
import type { World } from '../stand-in/world'

type Field = HTMLInputElement | HTMLTextAreaElement
/** Wheels load on demand, which can take long. */
const patience = { timeout: 30_000, interval: 20 }
const page = () => document.querySelector('.page:not(.under)')!
const textOf = (element: Element | null | undefined) =>
  (element?.textContent ?? '')
    .replace(/\u00AD/g, '')
    .replace(/\s+/g, ' ')
    .trim()

/** Whether this is a button with a date or time, such as either end of a range. */
const isMoment = (element: Element) => element.matches('.moment')
/** Whether a tap opens a wheel, or another page, to choose the value. */
const isPicker = (element: Element) => element.matches('.form-row') || isMoment(element)
const isCheckbox = (element: Element) => element.matches('[type=checkbox]')
/** The options of a group count as one control. */
const isOption = (element: Element): element is HTMLInputElement => element.matches('[type=radio]')
const optionsOf = ({ name }: HTMLInputElement) => [...page().querySelectorAll<HTMLInputElement>(`[name="${name}"]`)]
const otherOption = (option: HTMLInputElement) => optionsOf(option).find(({ checked }) => !checked)
/** Whether the control can have only one value at the moment. */
const isFixed = (element: HTMLElement) =>
  isOption(element)
    ? !otherOption(element)
    : Boolean(element.closest('.number-box')) &&
      !element.closest('.number-box')!.querySelector('button:enabled:not([aria-disabled=true])')
const isPicture = (element: Element) => element.matches('.picture-slot')
const pictureButton = (slot: Element) =>
  slot.querySelector<HTMLElement>('.picture-change') ?? slot.querySelector<HTMLElement>('button.picture-none')
/** Server addresses of uploaded pictures, by the local address that the page shows. */
const sentPictures = new Map<string, string>()

/** A control's name, with the title of its row. */
function nameOf(element: HTMLElement): string {
  if (isPicture(element)) {
    const view = element.querySelector('.picture-view, .picture-none')
    return view?.ariaLabel ?? textOf(view)
  }
  const ids = element.getAttribute('aria-labelledby')?.split(' ') ?? []
  const own = [...ids.map(id => document.getElementById(id)), ...((element as Field).labels ?? [])].map(textOf)
  const row = textOf(element.closest('.form-row')?.querySelector('.form-title'))
  return [...new Set([row, isMoment(element) ? '' : element.ariaLabel, ...own])].filter(Boolean).join(' ')
}

/** A part of a control's name. */
export type Part = string | RegExp
const isNamed = (name: string, parts: readonly Part[]) =>
  parts.some(part => (part instanceof RegExp ? part.test(name) : name.includes(inLanguage(part))))

/** The usable controls, numbered by name: "Price 1", "Price 2". */
function controls(except: readonly Part[]): Map<string, HTMLElement> {
  const found = new Map<string, HTMLElement>()
  const all = page().querySelectorAll<HTMLElement>(
    'input, textarea, .moment, .form-row[role=button], .picture-slot:has(.picture-change, button.picture-none)',
  )
  for (const element of all) {
    const name = nameOf(element)
    if (element.matches(':disabled, [readonly], [type=file]') || !element.checkVisibility()) continue
    if (isOption(element) && element !== optionsOf(element)[0]) continue
    let place = 1
    while (found.has(`${name} ${place}`)) place++
    found.set(`${name} ${place}`, element)
  }
  for (const name of found.keys()) if (isNamed(name, except)) found.delete(name)
  return found
}
function valueOf(element: HTMLElement): string {
  if (isPicture(element)) {
    const { src = '' } = element.querySelector('img') ?? {}
    return sentPictures.get(src) ?? src
  }
  if (isOption(element))
    return optionsOf(element)
      .filter(({ checked }) => checked)
      .map(nameOf)
      .join()
  if (isPicker(element)) {
    const chosen = [textOf(element.querySelector('.form-entry') ?? element)]
    // A choice from another page shows below the row.
    let below = element.nextElementSibling
    for (; below?.matches('.list-row, .selected'); below = below.nextElementSibling)
      chosen.push(textOf(below), ...[...below.querySelectorAll('img')].map(({ src }) => src))
    return chosen.join(' ')
  }
  return isCheckbox(element) ? String((element as HTMLInputElement).checked) : (element as Field).value
}

async function type(field: Field, text: string) {
  field.focus()
  const { set } = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field) as Field, 'value')!
  set!.call(field, text)
  field.dispatchEvent(new Event('input', { bubbles: true }))
  field.dispatchEvent(new Event('change', { bubbles: true }))
  field.blur()
  await frame()
}
/** Types another value. Adds 1 to a number, or subtracts 1 at its maximum. */
async function typeOther(field: Field) {
  const before = field.value
  if (field.type === 'color') return type(field, before === '#123456' ? '#654321' : '#123456')
  if (field instanceof HTMLInputElement && field.type === 'range')
    return type(field, before === field.min ? field.max : field.min)
  if (!field.matches('.num')) return type(field, `${before}9`)
  await type(field, String(Number(before) + 1))
  if (field.value === before) await type(field, String(Number(before) - 1))
}
/** Opens a row's wheel, turns it and confirms. */
async function pick<T>(row: HTMLElement, turn: (wheel: HTMLElement) => T): Promise<T> {
  row.click()
  const wheel = await vi.waitFor(() => {
    const found = document.querySelector<HTMLElement>('body > .mask:not([class*="-leave-"]) .wheel')
    if (!found) throw new Error(`"${nameOf(row)}" opens no wheel`)
    return found
  }, patience)
  await frame()
  const turned = turn(wheel)
  document.querySelector<HTMLElement>('.wheel-confirm')!.click()
  await vi.waitFor(() => expect(document.querySelector('.wheel')).toBeNull(), patience)
  return turned
}
/** Returns false if there is no other option. */
const pickOther = (row: HTMLElement): Promise<boolean> =>
  pick(row, wheel => {
    const options = wheel.querySelectorAll('[role=option]')
    const key = [...options].at(-1)?.matches('[aria-selected=true]') ? 'ArrowUp' : 'ArrowDown'
    wheel.dispatchEvent(new KeyboardEvent('keydown', { key }))
    // Moves the end of a range further than its start.
    if (row.matches('.moment:last-child')) wheel.dispatchEvent(new KeyboardEvent('keydown', { key }))
    return options.length > 1
  })
/** Turns a row's wheel back to `value`, by text or by number. */
const pickAgain = (row: HTMLElement, value: string): Promise<void> =>
  pick(row, wheel => {
    const options = [...wheel.querySelectorAll<HTMLElement>('[role=option]')]
    const named =
      options.find(option => textOf(option) === value) ?? options.find(option => value.startsWith(`${textOf(option)} `))
    if (named) return named.click()
    const steps = parseInt(value) - parseInt(textOf(wheel.querySelector('[aria-selected=true]')))
    const event = { key: steps < 0 ? 'ArrowUp' : 'ArrowDown' }
    for (let left = Math.abs(steps); left > 0; left--) wheel.dispatchEvent(new KeyboardEvent('keydown', event))
  })

export interface Editing extends Setup, Partial<World> {
  /** Controls and tabs to skip: they lead elsewhere, or aren't stored. */
  except?: readonly Part[]
  /** Options to toggle on other pages, by the title of the row that opens the page. */
  elsewhere?: Readonly<Record<string, readonly string[]>>
  /** Runs before each save. */
  needs?: (opened: typeof app) => Promise<unknown>
  /** The text of the save button. */
  button?: string
  /** The message after a save. */
  says?: string
}

export async function openEditor(
  address: PagePath,
  { except = [], elsewhere = {}, needs, button = 'common.confirm', says = 'tips.operateSuccess', ...setup }: Editing,
) {
  const app = await openApp(address, { phone: { pickPicture: async () => new File(['x'], 'a.png') }, ...setup })
  const isReady = () => expect.poll(() => app.canTap(button)).toBe(true)
  await isReady()

  const tabs = () =>
    [...page().querySelectorAll<HTMLElement>('[role=tab]')].filter(tab => !isNamed(textOf(tab), except))
  const tabName = (tab: Element) => `${textOf(tab)} · `
  /** Runs once per tab, or once if the page has none. */
  async function behindEachTab(run: (tab: string) => Promise<void> | void) {
    if (!tabs().length) return run('')
    for (const tab of tabs()) {
      tab.click()
      await frame()
      await run(tabName(tab))
    }
  }

  /** Clicks directly, since a tap by the browser's driver takes much longer. */
  async function press(text: string) {
    app.element(text)!.click()
    await app.settled()
  }
  async function send() {
    clearNotices()
    await needs?.(app)
    await isReady() // a visit to another page may make the editor reload
    await press(button)
    if (app.shows('common.cancel')) await press('common.confirm')
  }
  async function changePicture(slot: Element) {
    pictureButton(slot)!.click()
    await app.tap('pages.advertisement.selectFromAlbum')
    sentPictures.set(slot.querySelector('img')!.src, imgUrl + Object.keys(app.world.files).at(-1)!)
  }
  const leadsElsewhere = (name: string) =>
    Object.keys(elsewhere).find(title => name.startsWith(`${inLanguage(title)} `))
  /** Toggles options on another page. A second call restores them. */
  async function turnElsewhere(title: string) {
    await app.tap(title)
    await expect.poll(() => app.element(elsewhere[title]![0]!)).toBeDefined()
    // Deselects first, in case only one can be selected.
    const rows = elsewhere[title]!.toSorted((one, other) => Number(app.isMarked(other)) - Number(app.isMarked(one)))
    for (const row of rows) await app.tap(row)
    const done = page().querySelector<HTMLElement>('.page-foot .btn')!
    done.click()
    await expect.poll(() => done.isConnected).toBe(false)
  }
  async function changeControl(name: string, element: HTMLElement): Promise<boolean> {
    const leads = leadsElsewhere(name)
    if (leads) await turnElsewhere(leads)
    else if (isPicture(element)) await changePicture(element)
    else if (isPicker(element)) {
      if (!(await pickOther(element))) return false
    } else if (isOption(element)) otherOption(element)!.click()
    else if (isCheckbox(element)) element.click()
    else await typeOther(element as Field)
    await frame()
    return true
  }
  /** Changes all controls except `done`, also those that appear or become empty meanwhile. */
  async function changeAllExcept(done: Set<string>) {
    const same: string[] = []
    let all = controls(except)
    for (;;) {
      const next = [...all].find(([name, element]) => !done.has(name) && !isFixed(element))
      if (!next) return expect(same, 'these can not be changed').toEqual([])
      const [name, element] = next
      done.add(name)
      const was = valueOf(element)
      const filled = [...all].filter(([, one]) => valueOf(one)).map(([one]) => one)
      if ((await changeControl(name, element)) && valueOf(element) === was) same.push(name)
      all = controls(except)
      for (const one of filled) if (all.has(one) && !valueOf(all.get(one)!)) done.delete(one)
    }
  }
  async function putControlBack(name: string, element: HTMLElement, value: string) {
    const leads = leadsElsewhere(name)
    if (leads) await turnElsewhere(leads)
    else if (isPicker(element)) await pickAgain(element, value)
    else if (isOption(element))
      optionsOf(element)
        .find(option => nameOf(option) === value)!
        .click()
    else if (isCheckbox(element)) element.click()
    else await type(element as Field, value)
    await frame()
  }
  return {
    app,
    async shown() {
      const values: Record<string, string> = {}
      await behindEachTab(tab => {
        for (const [name, element] of controls(except)) values[tab + name] = valueOf(element)
      })
      return values
    },
    changeAll: () => behindEachTab(() => changeAllExcept(new Set())),
    /** Restores all values except pictures: the old ones aren't on the phone. */
    putBack: (before: Readonly<Record<string, string>>) =>
      behindEachTab(async tab => {
        const different = () =>
          [...controls(except)].filter(([name, element]) => {
            const value = before[tab + name]
            return value !== undefined && !isPicture(element) && valueOf(element) !== value
          })
        // Repeats, since one control may change another.
        for (let round = 0; round < 3; round++)
          for (const [name] of different()) {
            const [, element] = different().find(([one]) => one === name) ?? []
            if (element) await putControlBack(name, element, before[tab + name]!)
          }
        const same = Object.fromEntries(
          different().map(([name, element]) => [name, [before[tab + name], valueOf(element)]]),
        )
        expect(same, 'these can not be put back').toEqual({})
      }),
    /** Changes one control, and those that appear or become empty because of it. */
    async change(name: string) {
      const tab = tabs().find(one => name.startsWith(tabName(one)))
      tab?.click()
      await frame()
      const others = new Set(controls(except).keys())
      others.delete(tab ? name.slice(tabName(tab).length) : name)
      await changeAllExcept(others)
    },
    send,
    async save() {
      await send()
      await app.see(says)
    },
    async reopen() {
      await app.relaunch(address)
      await isReady()
    },
  }
}
