// Opens an editor, changes its controls as a user could, and tells what they show.
import { expect, vi } from 'vitest'
import { openApp, type app, type Story } from '@kit'
import { imgUrl } from '@/deployment'
import type { PagePath } from '@/navigation/pages'
import { clearNotices } from '@/ui/notice'
import { frame } from './frames'
import { inLanguage } from './screen'
import type { World } from '../stand-in/world'

type Field = HTMLInputElement | HTMLTextAreaElement
/** The first wheel has to be loaded. */
const patience = { timeout: 30_000, interval: 20 }
const page = () => document.querySelector('.page:not(.under)')!
const textOf = (element: Element | null | undefined) =>
  (element?.textContent ?? '')
    .replace(/\u00AD/g, '')
    .replace(/\s+/g, ' ')
    .trim()

/** An end of a range, which has its own button. */
const isEnd = (element: Element) => element.matches('.moment')
const isPicked = (element: Element) => element.matches('.form-row') || isEnd(element)
const isTicked = (element: Element) => element.matches('[type=checkbox]')
/** Several options are one control, which is called like the first one. */
const isOption = (element: Element): element is HTMLInputElement => element.matches('[type=radio]')
const optionsOf = ({ name }: HTMLInputElement) => [...page().querySelectorAll<HTMLInputElement>(`[name="${name}"]`)]
const otherOption = (option: HTMLInputElement) => optionsOf(option).find(({ checked }) => !checked)
/** Its least is its most, or there is no other option, as long as nothing else is changed. */
const isFixed = (element: HTMLElement) =>
  isOption(element)
    ? !otherOption(element)
    : Boolean(element.closest('.number-box')) &&
      !element.closest('.number-box')!.querySelector('button:enabled:not([aria-disabled=true])')
const isPicture = (element: Element) => element.matches('.picture-slot')
/** Lets the user choose a picture. */
const pictureButton = (slot: Element) =>
  slot.querySelector<HTMLElement>('.picture-change') ?? slot.querySelector<HTMLElement>('button.picture-none')
/** A picked picture shows from the phone; these are the addresses that it got. */
const sentPictures = new Map<string, string>()

/** What a control is called, with what stands around it. */
function nameOf(element: HTMLElement): string {
  if (isPicture(element)) {
    const view = element.querySelector('.picture-view, .picture-none')
    return view?.ariaLabel ?? textOf(view)
  }
  const ids = element.getAttribute('aria-labelledby')?.split(' ') ?? []
  const own = [...ids.map(id => document.getElementById(id)), ...((element as Field).labels ?? [])].map(textOf)
  const row = textOf(element.closest('.form-row')?.querySelector('.form-title'))
  return [...new Set([row, isEnd(element) ? '' : element.ariaLabel, ...own])].filter(Boolean).join(' ')
}

/** A part of what a control or a tab is called. */
export type Part = string | RegExp
const isNamed = (name: string, parts: readonly Part[]) =>
  parts.some(part => (part instanceof RegExp ? part.test(name) : name.includes(inLanguage(part))))

/** The controls that can be used now, by their names; those of one name are numbered. */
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
  if (isPicked(element)) {
    const chosen = [textOf(element.querySelector('.form-entry') ?? element)]
    // What was chosen on another page stands below the row, as a list or in pictures.
    let below = element.nextElementSibling
    for (; below?.matches('.list-row, .selected'); below = below.nextElementSibling)
      chosen.push(textOf(below), ...[...below.querySelectorAll('img')].map(({ src }) => src))
    return chosen.join(' ')
  }
  return isTicked(element) ? String((element as HTMLInputElement).checked) : (element as Field).value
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
/** One more, or one less where there is no more; of what is no number one letter more. */
async function typeOther(field: Field) {
  const before = field.value
  if (field.type === 'color') return type(field, before === '#123456' ? '#654321' : '#123456')
  if (field instanceof HTMLInputElement && field.type === 'range')
    return type(field, before === field.min ? field.max : field.min)
  if (!field.matches('.num')) return type(field, `${before}9`)
  await type(field, String(Number(before) + 1))
  if (field.value === before) await type(field, String(Number(before) - 1))
}
/** Turns the first wheel that opens, and confirms. */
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
/** Another row of the wheel; false: it has only one. */
const pickOther = (row: HTMLElement): Promise<boolean> =>
  pick(row, wheel => {
    const options = wheel.querySelectorAll('[role=option]')
    const key = [...options].at(-1)?.matches('[aria-selected=true]') ? 'ArrowUp' : 'ArrowDown'
    wheel.dispatchEvent(new KeyboardEvent('keydown', { key }))
    // The last end is to stand behind the first one.
    if (row.matches('.moment:last-child')) wheel.dispatchEvent(new KeyboardEvent('keydown', { key }))
    return options.length > 1
  })
/** What stands for this: the row of that name, or the number with which a day or a time begins. */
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

export interface Editing extends Story, Partial<World> {
  /** Controls and tabs that are left alone: they lead elsewhere, or aren't stored. */
  except?: readonly Part[]
  /** What is chosen on the page to which a row leads, or no longer, by the row's title. */
  elsewhere?: Readonly<Record<string, readonly string[]>>
  /** What each save needs beside. */
  needs?: (story: typeof app) => Promise<unknown>
  /** What its button says. */
  button?: string
  /** What the page says once it was saved. */
  says?: string
}

/** An open editor; nothing of it is changed yet. */
export async function openEditor(
  address: PagePath,
  { except = [], elsewhere = {}, needs, button = 'common.confirm', says = 'tips.operateSuccess', ...story }: Editing,
) {
  const app = await openApp(address, { phone: { pickPicture: async () => new File(['x'], 'a.png') }, ...story })
  const isReady = () => expect.poll(() => app.canTap(button)).toBe(true)
  await isReady()

  const tabs = () =>
    [...page().querySelectorAll<HTMLElement>('[role=tab]')].filter(tab => !isNamed(textOf(tab), except))
  const tabName = (tab: Element) => `${textOf(tab)} · `
  /** Runs behind each tab of the page, and once where it has none. */
  async function behindEachTab(run: (tab: string) => Promise<void> | void) {
    if (!tabs().length) return run('')
    for (const tab of tabs()) {
      tab.click()
      await frame()
      await run(tabName(tab))
    }
  }

  /** A tap by the browser's driver, as in other stories, takes longer than all else that happens here. */
  async function press(text: string) {
    app.element(text)!.click()
    await app.settled()
  }
  async function send() {
    clearNotices()
    await needs?.(app)
    await isReady() // it may read anew, back from another page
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
  /** Turns what is chosen there; done twice, it is as it was. */
  async function turnElsewhere(title: string) {
    await app.tap(title)
    await expect.poll(() => app.element(elsewhere[title]![0]!)).toBeDefined()
    // Where only one can be chosen, it first makes room.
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
    else if (isPicked(element)) {
      if (!(await pickOther(element))) return false
    } else if (isOption(element)) otherOption(element)!.click()
    else if (isTicked(element)) element.click()
    else await typeOther(element as Field)
    await frame()
    return true
  }
  /** Changes all controls of the page but these, also those that show or lose their value by it. */
  async function changeBut(done: Set<string>) {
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
    else if (isPicked(element)) await pickAgain(element, value)
    else if (isOption(element))
      optionsOf(element)
        .find(option => nameOf(option) === value)!
        .click()
    else if (isTicked(element)) element.click()
    else await type(element as Field, value)
    await frame()
  }
  return {
    app,
    /** What the controls show, by their names. */
    async shown() {
      const values: Record<string, string> = {}
      await behindEachTab(tab => {
        for (const [name, element] of controls(except)) values[tab + name] = valueOf(element)
      })
      return values
    },
    /** Changes every control once. */
    changeAll: () => behindEachTab(() => changeBut(new Set())),
    /** Puts every control back to what it showed before. A new picture stays: the old one isn't on the phone. */
    putBack: (before: Readonly<Record<string, string>>) =>
      behindEachTab(async tab => {
        const different = () =>
          [...controls(except)].filter(([name, element]) => {
            const value = before[tab + name]
            return value !== undefined && !isPicture(element) && valueOf(element) !== value
          })
        // One control may change another one: what was put back before is looked at again.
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
    /** Changes one control, and what has to follow. */
    async change(name: string) {
      const tab = tabs().find(one => name.startsWith(tabName(one)))
      tab?.click()
      await frame()
      const others = new Set(controls(except).keys())
      others.delete(tab ? name.slice(tabName(tab).length) : name)
      await changeBut(others)
    },
    /** Sends it, whatever becomes of it. */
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
