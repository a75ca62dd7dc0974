import { afterEach, describe, expect, it } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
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
  place.querySelector('p:empty')?.append(document.createElement('br'))
  editor.setSelection(range)
  await noticed()
  editor.saveUndoState()
  await noticed()
  return { editor, place, text: () => cleanText(editor.getHTML()) }
}

const cut = '{Control>}x{/Control}'
const onPhone = 'a key without a name'
const table = (...cells: string[]) =>
  `<table><tbody><tr>${cells.map(cell => `<td>${cell}</td>`).join('')}</tr></tbody></table>`

const deleteOnPhone = () =>
  cdp().send('Input.dispatchKeyEvent', {
    type: 'rawKeyDown',
    windowsVirtualKeyCode: 229,
    commands: ['DeleteBackward'],
  })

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
  ['the first word after a line break', '<p>330 ml<br>[Cold] tea</p>', onPhone, '<p>330 ml<br>2 tea</p>'],
  ['the first word, before a bold one', '<p>[Cold] <b>tea</b></p>', '{Delete}', '<p>2&nbsp;<b>tea</b></p>'],
  ['the last line and the paragraph below', '<p>Tea<br>[Milk</p><p>Ice]</p>', onPhone, '<p>Tea<br>2</p>'],
  ['a line that three clicks have selected', '<h2>[Sale</h2><p>]Milk</p>', '{Backspace}', '<p>2Milk</p>'],
  ['one of several empty lines', '<p><br><br><br></p><p>[]Tea</p>', '{Backspace}', '<p><br>2Tea</p>'],
  ['an empty line above a heading', '<p><br></p><h2>[]Milk</h2>', '{Backspace}', '<h2>2Milk</h2>'],
  ['the first bullet', '<ul><li>[]Tea</li><li>Ice</li></ul>', '{Backspace}', '<p>2Tea</p><ul><li>Ice</li></ul>'],
  [
    'the end of a text and the whole list below it',
    '<p>T[ea</p><ul><li>Ice]</li></ul><p>Milk</p>',
    '{Backspace}',
    '<p>T2</p><p>Milk</p>',
  ],
  ['an empty line below a table', `${table('One')}<p>[]</p><p>Ice</p>`, '{Backspace}', `${table('One2')}<p>Ice</p>`],
  ['a divider', '<p>Tea</p><hr><p>[]Ice</p>', '{Backspace}', '<p>Tea</p><p>2Ice</p>'],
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
  [
    'the link of a line',
    '<ul><li>Tea</li><li><a href="/1">[Shop]</a></li></ul>',
    '{Backspace}',
    '<ul><li>Tea</li><li>2</li></ul>',
  ],
  ['a whole table', `<p>Tea</p>${table('[One', 'Two]')}`, '{Delete}', '<p>Tea</p><p>2</p>'],
  [
    'a table of centred cells that is selected with the text above it',
    `<p>T[ea</p>${table('<center>One</center>', '<center>Two]</center>')}`,
    '{Delete}',
    '<p>T2</p>',
  ],
  ['a table that is selected with the text above it', `<p>T[ea</p>${table('One', 'Two]')}`, '{Delete}', '<p>T2</p>'],
])('deletes only %s, and undoes that in one step', async (_, html, key, result) => {
  const { editor, text } = await editorWith(html)
  const before = text()
  if (key === onPhone) await deleteOnPhone()
  else await userEvent.keyboard(key)
  await noticed()
  editor.undo()
  expect(text()).toBe(before)
  editor.redo()
  await userEvent.keyboard('2')
  expect(text()).toBe(result)
})

/** Composes a word, as phones' keyboards do. */
async function compose(word: string) {
  for (let length = 1; length <= word.length; length++)
    await cdp().send('Input.imeSetComposition', {
      text: word.slice(0, length),
      selectionStart: length,
      selectionEnd: length,
    })
  await cdp().send('Input.insertText', { text: word })
}
describe.each([
  ['types', (word: string) => userEvent.keyboard(word)],
  ['composes', compose],
  ['deletes and types', (word: string) => userEvent.keyboard(`{Backspace}${word}`)],
  [
    'deletes and composes',
    async (word: string) => {
      await deleteOnPhone()
      await compose(word)
    },
  ],
])('%s over a selection:', (_, type) => {
  it.each([
    ['below a picture', '<p><b><img><br>[Old]</b></p>', '<p><b><img><br>New</b></p>'],
    ['a word after a line break', '<p>330 ml<br>[Old] tea</p>', '<p>330 ml<br>New tea</p>'],
    ['a bold word', '<p>Now <b>[half]</b></p>', '<p>Now <b>New</b></p>'],
    ['several lines', '<p>330 ml<br>[Old</p><p>Ice] tea</p>', '<p>330 ml<br>New tea</p>'],
    ['bold lines below a picture', '<p><b><img><br>[Old</b></p><p>Ice]</p>', '<p><b><img><br>New</b></p>'],
    ['a bold amount in a cell', table('with <b>[3 g]</b>'), table('with <b>New</b>')],
    [
      'whole bold bullets',
      '<p>Tea</p><ul><li><b>[One</b></li><li><b>Two]</b></li></ul>',
      '<p>Tea</p><ul><li><b>New</b></li></ul>',
    ],
    ['the link of a line', '<p>Tea</p><p><a href="/1">[Shop]</a></p>', '<p>Tea</p><p>New</p>'],
    ['a line that begins with a hidden space', '<p>Tea<br>\n[Milk</p><p>]Ice</p>', '<p>Tea<br>New</p><p>Ice</p>'],
    ['from the end of a line on', '<p>Tea[</p><p>Ice]</p>', '<p>TeaNew</p>'],
    ['a line that three clicks have selected', '<p>Tea<br>[Old</p><p>]Ice</p>', '<p>Tea<br>New</p><p>Ice</p>'],
  ])('%s', async (_, html, result) => {
    const { text } = await editorWith(html)
    await type('New')
    expect(text()).toBe(result)
  })
})

it('types where a composed word over two lines was cancelled', async () => {
  const { text } = await editorWith('<p>Tea</p><p>[Cold</p><p>Hot]</p><p>Ice</p>')
  for (const letters of ['ni', ''])
    await cdp().send('Input.imeSetComposition', { text: letters, selectionStart: 0, selectionEnd: 0 })
  await userEvent.keyboard('2')
  expect(text()).toBe('<p>Tea</p><p>2</p><p>Ice</p>')
})

it.each([
  ['the first digit of a bold price', '<p>Now <b>[5]99</b></p>', '<p>Now <b>1299</b></p>'],
  ['a bold link', '<p>See <b><a href="/1">[shop]</a></b> now</p>', '<p>See <b>12</b> now</p>'],
])('types over %s', async (_, html, result) => {
  const { text } = await editorWith(html)
  await userEvent.keyboard('12')
  expect(text()).toBe(result)
})

it.each([
  ['the space before the cursor if Safari begins at a word above', '<p>Ice tea</p><p>&nbsp;[]Milk</p>', 'Word', 4],
  ['a letter if Firefox begins at the first one after a tool', '<p>Ice teas<b>[]</b></p><p>Milk</p>', 'Content', 0],
])('deletes only %s', async (_, html, unit, startOffset) => {
  const { place, text } = await editorWith(html)
  const { startContainer: endContainer, startOffset: endOffset } = getSelection()!.getRangeAt(0)
  const startContainer = place.querySelector('p')!.firstChild!
  const target = new StaticRange({ startContainer, startOffset, endContainer, endOffset })
  place.dispatchEvent(
    new InputEvent('beforeinput', { inputType: `delete${unit}Backward`, cancelable: true, targetRanges: [target] }),
  )
  expect(text()).toBe('<p>Ice tea</p><p>Milk</p>')
})

it.each<[what: string, change: (editor: ReturnType<typeof openEditor>) => unknown]>([
  ['cleared the format', editor => editor.removeAllFormatting()],
  ['switched bold on and off', editor => editor.bold().removeBold()],
])('types plain text where a bold word was deleted if the user has then %s', async (_, change) => {
  const { editor, text } = await editorWith('<p>Now <b>[half]</b></p>')
  await userEvent.keyboard('{Backspace}')
  change(editor)
  await userEvent.keyboard('2')
  expect(text().replace('&nbsp;', ' ')).toBe('<p>Now 2</p>')
})

it('deletes the line that three clicks have selected if a keyboard replaces it with nothing', async () => {
  const { text } = await editorWith('<p>Ice</p><p><b>[Tea</b></p><p>]Milk</p>')
  await cdp().send('Input.insertText', { text: '' })
  await userEvent.keyboard('2')
  expect(text()).toBe('<p>Ice</p><p>2Milk</p>')
})

it('keeps the chosen format if the first letter of a description is corrected', async () => {
  const { editor, text } = await editorWith('<p>[]</p>')
  editor.bold()
  await userEvent.keyboard('T{Backspace}2')
  expect(text()).toBe('<p><b>2</b></p>')
})

it.each([
  ['over a word', '<p>Tea [and] milk</p>', '', '<p>Tea hot</p><p>Ice</p><p>2 milk</p>'],
  [
    'below a deleted bold word',
    '<p>Now <b>[half]</b></p><p>Tea</p>',
    '{Backspace}{ArrowDown}{End}',
    '<p>Now&nbsp;</p><p>Teahot</p><p>Ice</p><p>2</p>',
  ],
])("begins a paragraph for each line that a phone's keyboard inserts %s", async (_, html, keys, result) => {
  const { text } = await editorWith(html)
  if (keys) await userEvent.keyboard(keys)
  await cdp().send('Input.insertText', { text: 'hot\r\nIce\n' })
  await userEvent.keyboard('2')
  expect(text()).toBe(result)
})

describe('on a phone, Undo', () => {
  it('restores a letter, and keeps the word written before', async () => {
    const { editor, text } = await editorWith('<p>Tea[]</p>')
    await compose('Milk')
    await deleteOnPhone()
    await noticed()
    editor.undo()
    expect(text()).toBe('<p>TeaMilk</p>')
  })
  it('restores a picture without selecting it', async () => {
    const { editor, text } = await editorWith('<p>Tea<img>[]</p>')
    await deleteOnPhone()
    await noticed()
    editor.undo()
    await compose('Milk')
    expect(text()).toBe('<p>Tea<img>Milk</p>')
  })
})

it.each([
  ['above a line below a picture', '<p><img><br>[]Tea</p>', '<p><img><br></p><p><br></p><p>2Tea</p>'],
  ['at the end of a table cell', table('Tea[]'), table('Tea<br>2')],
  [
    'in a bullet, below an empty one',
    '<ul><li>Tea[]</li><li>Ice</li></ul>',
    '<ul><li>Tea<br></li><li>2</li><li>Ice</li></ul>',
    '{Shift>}{Enter}{/Shift}{Enter}2',
  ],
  ['with Shift, below a picture', '<p><img><br>Tea[]</p>', '<p><img><br>Tea<br>2</p>', '{Shift>}{Enter}{/Shift}2'],
  [
    'with Shift, above a line below a picture',
    '<p><img><br>[]Tea</p>',
    '<p><img><br><br>2Tea</p>',
    '{Shift>}{Enter}{/Shift}2',
  ],
])('Enter begins a line %s', async (_, html, result, keys = '{Enter}2') => {
  const { text } = await editorWith(html)
  await userEvent.keyboard(keys)
  expect(text()).toBe(result)
})

it.each<[what: string, change: (editor: ReturnType<typeof openEditor>) => unknown]>([
  ['a new line', () => userEvent.keyboard('{Enter}')],
  ['a pasted word', editor => editor.insertHTML('<b>Ice</b>', true)],
])('undoes only %s below a linked picture', async (_, change) => {
  const { editor, text } = await editorWith('<p><a href="/1"><img></a><br>[]Tea</p>')
  await userEvent.keyboard('2{ArrowLeft}')
  await noticed()
  await change(editor)
  await noticed()
  editor.undo()
  expect(text()).toBe('<p><a href="/1"><img></a><br>2Tea</p>')
})

it.each([
  ['below a picture', '<p><img><br>[]Tea</p>', '<p><img><br><b>Ice</b>Tea</p>'],
  ['over a word', '<p>330 ml<br>[Hot] tea</p>', '<p>330 ml<br><b>Ice</b>&nbsp;tea</p>'],
])('pastes %s, and keeps the line break before it', async (_, html, result) => {
  const { editor, text } = await editorWith(html)
  editor.insertHTML('<b>Ice</b>', true)
  expect(text()).toBe(result)
})
