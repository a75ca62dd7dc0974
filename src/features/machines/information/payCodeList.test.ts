/*
 * Mounts the grid with three codes and checks that a picture's address comes from `url` or
 * `source_path`, and that an entry with neither draws no image.
 */
import { expect, it } from 'vitest'
import { showPart } from '@kit'
import PayCodeList from './PayCodeList.vue'

it('the grid of payment codes reports which picture was tapped, and its blank cells nothing', async () => {
  const part = await showPart(PayCodeList, {
    pay_code_list: [{ url: '/pictures/1.png' }, { source_path: '/pictures/2.png' }, {}],
    num: 2,
  })
  const pictures = [...document.querySelectorAll<HTMLImageElement>('.pay-code img')]
  expect(pictures.map(picture => new URL(picture.src).pathname)).toEqual(['/pictures/1.png', '/pictures/2.png'])
  // Labels count from 1 and events from 0.
  await part.tap('请选择 2')
  await part.tap('删除 1')
  expect(part.heard).toEqual([
    ['handleSelectMaterial', 1],
    ['handleDelMaterial', 0],
  ])
})
