import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { aGoods } from '../../../../stand-in/records/goods'

const update = '/nomall/goods/goods_update'
const nasty =
  '<p>Tea</p><img src="x" onerror="window.ran = 1"><div style="position: fixed; inset: 0; background: red">Over</div>' +
  '<a href="javascript:window.ran = 1">Link</a><script>window.ran = 1</script>'

async function edit(master_desc: string) {
  const app = await openApp('/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=5', {
    goods: [aGoods({ master_id: 5, master_price: 4, master_desc })],
  })
  await app.tap('商品详情 1')
  await app.at('managementItem_3/editor/editor')
  const text = document.querySelector<HTMLElement>('.page:not(.under) [contenteditable]')!
  return {
    ...app,
    text,
    async save() {
      await app.tap('common.save')
      await app.at('managementItem_3/goodsAddNew/goodsAddNew')
      await app.tap('common.confirm')
      await app.tap('common.confirm')
      await app.see('tips.changeSuccess')
      return app.sent(update)!.goods_desc
    },
  }
}

it('in the second language is stored beside the first', async () => {
  const app = await openApp('/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=5', {
    goods: [aGoods({ master_id: 5, master_price: 4, master_desc: 'One', master_alias_desc: 'Two' })],
  })
  await app.tap('商品详情 2')
  await app.see('Two')
  await app.tap('own.editor.date')
  await app.tap('common.save')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
  expect(app.sent(update)).toMatchObject({ goods_desc: 'One' })
  expect(app.sent(update)!.master_alias_desc).toMatch(/Two/)
})

describe('a description', () => {
  it.each(['', '<p>50% off</p>', '%3Cp%3E50%25%20off%3C%2Fp%3E', '<video src="x"></video>', nasty])(
    'stays as it was if the user has only looked at it: %s',
    async stored => expect(await (await edit(stored)).save()).toBe(stored),
  )
  it('is stored with the changes', async () => {
    const { text, tap, press, save } = await edit(encodeURIComponent('<p>50% off & more</p>'))
    expect(text.innerText.trim()).toBe('50% off & more')
    await tap('50% off & more')
    getSelection()!.selectAllChildren(text)
    await tap('own.editor.bold')
    await press('End')
    expect(decodeURIComponent((await save())!)).toBe('<p><b>50% off &amp; more</b></p>')
  })
  it('loses its changes if the user goes back without saving', async () => {
    const app = await edit('')
    await app.tap('own.editor.date')
    await app.back()
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    expect(app.sent(update)).toMatchObject({ goods_desc: '' })
  })
})

describe('what another editor has put into a description', () => {
  type Editor = Awaited<ReturnType<typeof edit>>
  const film = '<video src="/outside/1" poster="/outside/2" controls=""><source src="/outside/3"></video>'
  const photo = 'background: #222 url(/outside/4) no-repeat; color: red'
  const cell = '<td style="background-image: url(/outside/5)">Ice</td>'
  const stored = (tea: string, film: string, milk: string, cell: string) =>
    `<p>${tea}</p>${film}<p style="${photo}">${milk}</p><table><tbody><tr>${cell}</tr></tbody></table>`

  async function typeBehind(word: string, { tap, press }: Editor, ...keys: string[]) {
    await tap(word)
    for (const key of ['End', ...keys]) await press(key)
  }
  function selectFilm({ text }: Editor) {
    text.focus()
    getSelection()!.selectAllChildren(text.querySelector('img')!.parentElement!)
  }
  const useClipboard = ({ text }: Editor, action: 'cut' | 'paste', clipboardData: DataTransfer) =>
    text.dispatchEvent(new ClipboardEvent(action, { clipboardData, bubbles: true, cancelable: true }))
  const requested = () =>
    performance.getEntriesByType('resource').flatMap(({ name }) => /\/outside\/.*/.exec(name)?.[0] ?? [])

  it.each<[what: string, change: (app: Editor) => Promise<unknown>, result: string]>([
    [
      'stays where it is while the user types beside and in it',
      async app => {
        for (const word of ['Tea', 'Milk', 'Ice']) await typeBehind(word, app, '!')
      },
      stored('Tea!', `<div>${film}</div>`, 'Milk!', cell.replace('Ice', 'Ice!')),
    ],
    [
      'stays on both parts of a paragraph that is split',
      app => typeBehind('Milk', app, 'ArrowLeft', 'Enter'),
      stored('Tea', `<div>${film}</div>`, `Mil</p><p style="${photo}">k`, cell),
    ],
    [
      'is gone if the user deletes it',
      async app => {
        selectFilm(app)
        await app.press('Backspace')
      },
      stored('Tea', '<div><br></div>', 'Milk', cell),
    ],
    [
      'comes back if that is undone',
      async app => {
        selectFilm(app)
        await app.press('Backspace')
        for (const tool of ['undo', 'redo', 'undo']) await app.tap(`own.editor.${tool}`)
        await typeBehind('Tea', app, '!')
      },
      stored('Tea!', `<div>${film}</div>`, 'Milk', cell),
    ],
    [
      'is as before if the user twice aligns it and undoes that',
      async app => {
        await typeBehind('Tea', app, '!')
        for (let times = 0; times < 2; times++) {
          app.text.querySelector('img')!.click()
          await app.settled()
          document.querySelector<HTMLElement>('.page:not(.under) .picture-tools button')!.click()
          await app.tap('own.editor.undo')
        }
      },
      stored('Tea!', `<div>${film}</div>`, 'Milk', cell),
    ],
    [
      'can be cut and pasted',
      async app => {
        const clipboard = new DataTransfer()
        selectFilm(app)
        useClipboard(app, 'cut', clipboard)
        await typeBehind('Milk', app)
        useClipboard(app, 'paste', clipboard)
        await expect.poll(() => app.text.querySelector('img')).not.toBeNull()
      },
      stored('Tea', '<div><br></div>', `Milk${film}`, cell),
    ],
    [
      'is not accepted from other texts',
      async app => {
        const clipboard = new DataTransfer()
        clipboard.setData('text/html', `<b style="background-image: url(/outside/6)">!</b>${film}`)
        await typeBehind('Tea', app)
        useClipboard(app, 'paste', clipboard)
        await app.see('!')
      },
      stored('Tea<b style="">!</b><br>', `<div>${film}</div>`, 'Milk', cell),
    ],
  ])('%s, and never loads', async (_, change, result) => {
    performance.clearResourceTimings()
    const app = await edit(stored('Tea', film, 'Milk', cell))
    expect(app.text.querySelector('img')!.alt).toBe('媒体内容，此处不显示')
    await change(app)
    await app.tap('own.editor.preview')
    await app.at('managementItem_3/preview/preview')
    await app.see('Ice')
    await app.back()
    expect(await app.save()).toBe(encodeURIComponent(result))
    await fetch('/outside/end')
    await expect.poll(requested).toContain('/outside/end') // so earlier requests would be listed, too
    expect(requested()).toEqual(['/outside/end'])
  })
})

it('deletes a selected picture, but not the text beside it', async () => {
  const { text, press } = await edit('<p>Tea <img src="/pictures/1.png"></p>')
  text.querySelector('img')!.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await press('Delete')
  expect(text.querySelector('img')).toBeNull()
  expect(text.innerText).toContain('Tea')
})

describe('changes nothing but what the user edits', () => {
  const slices = '<p><img></p><p><img><br></p><p>Tea<br><img><br><img></p><div><hr></div>'
  const table = '<table><tbody><tr><td>1</td><td>Tea</td></tr><tr><td><p><br></p><p>Ice</p></td></tr></tbody></table>'
  it.each<[what: string, html: string, word: string, keys: string[], result: string]>([
    ['typing', `${slices}<p>Milk</p>`, 'Milk', ['End', '!'], `${slices}<p>Milk!</p>`],
    [
      'a paragraph below a picture',
      '<p><img></p><p>Tea</p>',
      'Tea',
      ['Home', 'ArrowLeft', 'Enter', '!'],
      '<p><img></p><p>!</p><p>Tea</p>',
    ],
    [
      'Backspace before a picture',
      '<p>Tea<br><img><b>Milk</b></p>',
      'Milk',
      ['Home', 'Backspace'],
      '<p>Tea<img><b>Milk</b></p>',
    ],
    [
      'typing beside an old colour',
      '<center><font color="red">5</font> <b>Tea</b></center>',
      'Tea',
      ['End', '!'],
      '<div style="text-align: center;"><span><span style="color: red;">5</span></span> <b>Tea!</b></div>',
    ],
    [
      'typing below a centred table',
      '<center><table><tbody><tr><td>1</td></tr></tbody></table></center><p>Tea</p>',
      'Tea',
      ['End', '!'],
      '<div style="text-align: center;"><table style="margin: auto;"><tbody><tr><td>1</td></tr></tbody></table></div><p>Tea!</p>',
    ],
    ['Backspace below a divider', '<p>Tea</p><hr><p>Milk</p>', 'Milk', ['Home', 'Backspace'], '<p>Tea</p><p>Milk</p>'],
    ['Delete above a divider', '<p>Tea</p><hr><p>Milk</p>', 'Tea', ['End', 'Delete'], '<p>Tea</p><p>Milk</p>'],
    [
      'Backspace on a divider',
      '<p>Tea</p><hr><p>Milk</p>',
      'Milk',
      ['Home', 'ArrowLeft', 'Backspace'],
      '<p>Tea</p><div><br></div><p>Milk</p>',
    ],
    ['Backspace in a table cell', table, 'Tea', ['Home', 'Backspace'], table],
    ['Delete in a table cell', table, 'Tea', ['End', 'Delete'], table],
    [
      'Backspace between paragraphs of a table cell',
      table,
      'Ice',
      ['Home', 'Backspace', 'Backspace'],
      table.replace('<p><br></p>', ''),
    ],
    ['Backspace below a table', `${table}<p>Milk</p>`, 'Milk', ['Home', 'Backspace'], `${table}<p>Milk</p>`],
    ['Delete above a table', `<p>Milk</p>${table}`, 'Milk', ['End', 'Delete'], `<p>Milk</p>${table}`],
    [
      'the last letter below pictures',
      '<p><b><img><img><br>1</b></p><p>Tea</p>',
      'Tea',
      ['Home', 'ArrowLeft', 'Backspace', '2'],
      '<p><b><img><img><br>2</b></p><p>Tea</p>',
    ],
    [
      'a paragraph between linked pictures',
      '<p><a href="/1"><img><img></a></p><p>Tea</p>',
      'Tea',
      ['Home', 'ArrowLeft', 'ArrowLeft', 'Enter'],
      '<p><a href="/1"><img></a></p><p><a href="/1"><img></a></p><p>Tea</p>',
    ],
  ])('%s', async (_, html, word, keys, result) => {
    const { tap, press, save } = await edit(html)
    await tap(word)
    for (const key of keys) await press(key)
    for (const tool of ['undo', 'redo']) await tap(`own.editor.${tool}`)
    expect(decodeURIComponent((await save())!)).toBe(result)
  })
})

it('applies a tool to the line that three clicks select, but not to the next one', async () => {
  const { text, tap, save } = await edit('<p>Tea</p><p>Milk</p>')
  await tap('Tea')
  getSelection()!.setBaseAndExtent(text.firstChild!, 0, text.lastChild!, 0)
  await tap('own.editor.numberedList')
  expect(decodeURIComponent((await save())!)).toBe('<ol><li>Tea</li></ol><p>Milk</p>')
})

it('scrolls to a new paragraph at the lower edge', async () => {
  const { text, tap, press } = await edit('<p>Tea</p>'.repeat(40))
  await tap('Tea')
  text.parentElement!.scrollTop = 0
  getSelection()!.collapse(text.children[14]!.firstChild, 3)
  for (let lines = 0; lines < 12; lines++) await press('Enter')
  const cursor = getSelection()!.focusNode as Element
  const bottom = () => text.parentElement!.getBoundingClientRect().bottom - cursor.getBoundingClientRect().bottom
  await expect.poll(bottom).toBeGreaterThanOrEqual(0)
  expect(cursor.textContent).toBe('')
  expect(text.parentElement!.scrollTop).toBeGreaterThan(0)
})

it('hides the tools of a picture that was deleted', async () => {
  const { text, press, settled } = await edit('<p>Tea <img src="/pictures/1.png"></p>')
  const tools = () => document.querySelectorAll('.page:not(.under) .picture-tools')
  const picture = text.querySelector('img')!
  picture.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await settled()
  expect(tools()).toHaveLength(1)
  text.focus()
  getSelection()!.selectAllChildren(picture.parentElement!)
  await press('Backspace')
  expect(text.querySelector('img')).toBeNull()
  expect(tools()).toHaveLength(0)
})

it("shows pictures with their own width, and texts without the app's styles", async () => {
  const { text } = await edit('<p class="muted">Tea</p><p><b>!</b><img src="/pictures/1.png" width="120"></p>')
  const styleOf = (element: string) => getComputedStyle(text.querySelector(element)!)
  expect(styleOf('img').width).toBe('120px')
  expect(styleOf('b').fontWeight).toBe('700')
  expect([styleOf('p').marginTop, styleOf('p').color]).toEqual(['16px', getComputedStyle(text).color])
})

it('shows the text in the preview, and returns to the editor', async () => {
  const app = await edit(encodeURIComponent('<p>5% & #1?</p>'))
  await app.tap('own.editor.preview')
  await app.at('managementItem_3/preview/preview')
  await app.see('5% & #1?')
  await app.back()
  expect(app.text.innerText.trim()).toBe('5% & #1?')
})

describe('a malicious description neither runs a script nor covers the app', () => {
  const check = () => {
    const page = document.querySelector('.page:not(.under)')!
    const over = [...page.querySelectorAll<HTMLElement>('div')].find(({ style }) => style.position === 'fixed')!
    expect(over.innerText).toBe('Over')
    const bar = page.querySelector('.bar')!.getBoundingClientRect()
    const onBar = document.elementFromPoint(bar.left + bar.width / 2, bar.top + bar.height / 2)
    expect(over.contains(onBar)).toBe(false)
    expect(window).not.toHaveProperty('ran')
  }
  it('in the editor', async () => {
    await edit(encodeURIComponent(nasty))
    check()
  })
  it('in the address of the preview', async () => {
    const app = await openApp(`/managementItem_3/preview/preview?rich=${encodeURIComponent(nasty)}`)
    await app.see('Link')
    document.querySelector<HTMLElement>('.page:not(.under) a')!.click() // covered, so a finger couldn't tap it
    await app.settled()
    check()
  })
})
