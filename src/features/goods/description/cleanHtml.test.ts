import { expect, it } from 'vitest'
import { cleanHtml, cleanText } from './cleanHtml'

it.each([
  '<p style="line-height: 2; letter-spacing: 2em; margin-top: 20px">5 &amp; 6</p>',
  '<h2 class="title" dir="rtl">Tea</h2><ul data-checked="true"><li>one</li></ul><hr>',
  '<p><img src="/pictures/1.png" style="width: 50%" alt="Tea"></p>',
  '<table><tbody><tr><td colspan="2">1</td></tr></tbody></table>',
])('keeps %s', html => expect(cleanText(html)).toBe(html))

it.each([
  ['<img src="x" onerror="alert(1)">', '<img src="x">'],
  ['<script>alert(1)</script>a', 'a'],
  ['<a href="javascript:alert(1)">a</a>', '<a>a</a>'],
  ['<svg><script>alert(1)</script></svg>', ''],
  ['<iframe src="/"></iframe>', ''],
  ['<style>.page { display: none }</style>a', 'a'],
  ['<p id="app" popover="auto">a</p>', '<p>a</p>'],
  ['<dialog open="">a</dialog>', 'a'],
  ['<form action="/"><input name="password">a</form>', 'a'],
])('%s becomes %s', (html, clean) => expect(cleanText(html)).toBe(clean))

it.each([
  ['<img src="x" width="120">', '<img src="x" width="120" referrerpolicy="no-referrer">'],
  ['<p style="color: red; background-image: url(x)">a</p>', '<p style="color: red;">a</p>'],
  ['<p style="--x: u\\72l(x); background: var(--x)">a</p>', '<p style="background: var(--x);">a</p>'],
  ['<table background="x"></table>', '<table></table>'],
])('shows %s without sending a referrer or loading a background', (html, shown) => {
  const place = document.createElement('div')
  place.append(cleanHtml(html))
  expect(place.innerHTML).toBe(shown)
})
