import { afterEach, expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { cleanText, withPlaceholders } from './cleanHtml'
import { openEditor } from './openEditor'

const places: HTMLElement[] = []
afterEach(() => places.splice(0).forEach(place => place.remove()))

/** Waits until the editor has noticed that its text has changed. */
const noticed = () => new Promise(resolve => setTimeout(resolve))

/** An editor in which the text between the brackets is selected. */
async function editorWith(html: string) {
  const place = document.body.appendChild(document.createElement('div'))
  places.push(place)
  const editor = openEditor(place)
  editor.setHTML(withPlaceholders(html)).focus()
  await noticed()
  const range = new Range()
  const texts = document.createTreeWalker(place, NodeFilter.SHOW_TEXT)
  while (texts.nextNode())
    for (const mark of '[]') {
      const text = texts.currentNode as Text
      const at = text.data.indexOf(mark)
      if (at < 0) continue
      text.deleteData(at, 1)
      if (mark === '[') range.setStart(text, at)
      else range.setEnd(text, at)
    }
  editor.setSelection(range)
  await noticed()
  return { editor, place, text: () => cleanText(editor.getHTML()) }
}

const cut = '{Control>}x{/Control}'
const onPhone = 'deleteContentBackward'
const table = (...cells: string[]) =>
  `<table><tbody><tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr></tbody></table>`

it.each<[what: string, html: string, key: string, result: string]>([
  ['a word below linked pictures', '<p><a href="/1"><img><br>[Old]</a></p>', cut, '<p><a href="/1"><img><br>2</a></p>'],
  ['the last letter beside a picture', '<p>Tea<b>[]1<img></b></p>', '{Delete}', '<p>Tea2<b><img></b></p>'],
  ['the last letter on a phone', '<p><b><img><br>1[]</b></p>', onPhone, '<p><b><img><br>2</b></p>'],
  [
    'what is selected in several paragraphs',
    '<p><b><img>Te[a</b></p><p><img></p><ul><li>M]ilk</li><li><img></li></ul>',
    '{Backspace}',
    '<p><b><img>Te2</b>ilk</p><ul><li><img></li></ul>',
  ],
  ['an empty line above a heading', '<p><br></p><h2>[]Milk</h2>', '{Backspace}', '<h2>2Milk</h2>'],
  ['the first bullet', '<ul><li>[]Tea</li><li>Ice</li></ul>', '{Backspace}', '<p>2Tea</p><ul><li>Ice</li></ul>'],
  ['the first quote', '<blockquote><p>[]Tea</p></blockquote><p>Ice</p>', '{Backspace}', '<p>2Tea</p><p>Ice</p>'],
  ['the text of the only cell', table('[Ice]'), onPhone, table('2')],
  [
    'what is selected up to a cell',
    `<p>T[ea</p><p><img></p>${table('One', 'Tw]o', '<img>')}`,
    '{Backspace}',
    `<p>T2</p>${table('<br>', 'o', '<img>')}`,
  ],
  [
    'what is selected from a cell on',
    `${table('One', 'T[wo', '<img>')}<p>M]ilk<img></p>`,
    cut,
    `${table('One', 'T2', '<br>')}<p>ilk<img></p>`,
  ],
  ['a table that is selected with the text above it', `<p>T[ea</p>${table('One', 'Two]')}`, '{Delete}', '<p>T2</p>'],
])('deletes only %s, and undoes that in one step', async (_, html, key, result) => {
  const { editor, place, text } = await editorWith(html)
  const before = text()
  if (key === onPhone)
    place.dispatchEvent(new InputEvent('beforeinput', { inputType: key, bubbles: true, cancelable: true }))
  else await userEvent.keyboard(key)
  await noticed()
  editor.undo()
  expect(text()).toBe(before)
  editor.redo()
  await userEvent.keyboard('2')
  expect(text()).toBe(result)
})

it('types over a selection below a picture', async () => {
  const { text } = await editorWith(`<p><b><img><br>[Old]</b></p>`)
  await userEvent.keyboard('New')
  expect(text()).toBe('<p><b><img><br>New</b></p>')
})
