import { afterEach, expect, it } from 'vitest'
import { formatsOf, toggleCheckbox } from './editing'
import { openEditor } from './openEditor'
import { tools } from './tools'

const places: HTMLElement[] = []
afterEach(() => places.splice(0).forEach(place => place.remove()))

const page = { colour: '#ff0000', pickColour: () => {}, preview: () => {} }

/** Waits until the editor has noticed that its text has changed. */
const noticed = () => new Promise(resolve => setTimeout(resolve))

/** An editor in which the letter "b" is selected. */
async function editorWith(html: string) {
  const place = document.body.appendChild(document.createElement('div'))
  places.push(place)
  const editor = openEditor(place)
  editor.setHTML(html).focus()
  await noticed()
  const texts = document.createTreeWalker(place, NodeFilter.SHOW_TEXT)
  const range = document.createRange()
  while (texts.nextNode()) {
    const text = texts.currentNode as Text
    if (!text.data.includes('b')) continue
    range.setStart(text, text.data.indexOf('b'))
    range.setEnd(text, text.data.indexOf('b') + 1)
  }
  editor.setSelection(range)
  const find = (name: string, level?: number) =>
    tools.find(tool => tool.name === `own.editor.${name}` && tool.level === level)!
  const isOn = (name: string, level?: number) => Boolean(find(name, level).isOn?.(formatsOf(editor), page))
  return {
    editor,
    place,
    isOn,
    async use(name: string, level?: number) {
      find(name, level).run(editor, isOn(name, level), page)
      await noticed()
      return editor.getHTML()
    },
  }
}

it.each([
  ['bold', '<p>a<b>b</b>c</p>'],
  ['strike', '<p>a<s>b</s>c</p>'],
  ['italic', '<p>a<i>b</i>c</p>'],
  ['underline', '<p>a<u>b</u>c</p>'],
  ['subscript', '<p>a<sub>b</sub>c</p>'],
  ['superscript', '<p>a<sup>b</sup>c</p>'],
  ['letterSpacing', '<p>a<span class="spacing" style="letter-spacing: 2em">b</span>c</p>'],
  ['font', '<p>a<span class="font" style="font-family: Pacifico, cursive">b</span>c</p>'],
  ['fontSize', '<p>a<span class="size" style="font-size: 24px">b</span>c</p>'],
  ['background', '<p>a<span class="highlight" style="background-color: rgb(0, 255, 0)">b</span>c</p>'],
])('%s changes the selected text, and restores it the second time', async (name, html) => {
  const { use, isOn } = await editorWith('<p>abc</p>')
  expect(await use(name)).toBe(html)
  expect(isOn(name)).toBe(true)
  expect(await use(name)).toBe('<p>abc</p>')
  expect(isOn(name)).toBe(false)
})

it.each([
  ['heading', '<h3>abc</h3><p>d</p>', 3],
  ['alignLeft', '<p style="text-align: left;">abc</p><p>d</p>'],
  ['alignCenter', '<p style="text-align: center;">abc</p><p>d</p>'],
  ['justify', '<p style="text-align: justify;">abc</p><p>d</p>'],
  ['lineHeight', '<p style="line-height: 2;">abc</p><p>d</p>'],
  ['marginTop', '<p style="margin-top: 20px;">abc</p><p>d</p>'],
  ['rightToLeft', '<p dir="rtl">abc</p><p>d</p>'],
  ['numberedList', '<ol><li>abc</li></ol><p>d</p>'],
  ['bulletList', '<ul><li>abc</li></ul><p>d</p>'],
  ['checkList', '<ul style="list-style-type: &quot;☐ &quot;;"><li>abc</li></ul><p>d</p>'],
])('%s changes the whole paragraph, and restores it the second time', async (name, html, level?) => {
  const { use, isOn, editor } = await editorWith('<p>abc</p><p>d</p>')
  expect(await use(name, level)).toBe(html)
  expect(isOn(name, level)).toBe(true)
  expect(editor.getSelectedText()).toBe('b')
  expect((await use(name, level)).replace(/ (style|dir)=""/, '')).toBe('<p>abc</p><p>d</p>')
})

it.each([
  ['indent', '<p style="margin-inline-start: 2em;">abc</p>'],
  ['divider', '<p>abc</p><div><hr><br></div><p><br></p>'],
  ['clear', '<p><br></p>'],
  ['colour', '<p>a<span class="color" style="color: #ff0000">b</span>c</p>'],
])('%s can be undone and redone', async (name, html) => {
  const { use } = await editorWith('<p>abc</p>')
  expect(await use(name)).toBe(html)
  expect(await use('undo')).toBe('<p>abc</p>')
  expect(await use('redo')).toBe(html)
})

it('recognises and removes the formats of another editor', async () => {
  const { use, isOn } = await editorWith('<p style="line-height: 1.5"><strong style="color: #f00">abc</strong></p>')
  expect([isOn('bold'), isOn('lineHeight'), isOn('colour')]).toEqual([true, true, true])
  await use('lineHeight')
  expect(await use('removeFormats')).toContain('>b<')
})

it('checks a list item when its box is tapped, but not its text', async () => {
  const { place } = await editorWith('<ul style="list-style-type: &quot;☐ &quot;"><li>abc</li></ul>')
  const point = place.querySelector('li')!
  const tap = (offsetX: number) => {
    toggleCheckbox({ target: point, offsetX } as unknown as MouseEvent)
    return point.style.listStyleType
  }
  expect([tap(5), tap(-5), tap(-5)]).toEqual(['', '"☑ "', ''])
})
