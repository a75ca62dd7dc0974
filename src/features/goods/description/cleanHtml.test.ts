import { expect, it } from 'vitest'
import { cleanHtml, cleanText, withPlaceholders } from './cleanHtml'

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
  ['<svg onload="alert(1)"><script>alert(1)</script></svg>', ''],
  ['<video src="x" x5-playsinline="" onplay="alert(1)"></video>', '<video src="x" x5-playsinline=""></video>'],
  [
    '<iframe src="javascript:alert(1)" srcdoc="<p>a</p>" allowfullscreen=""></iframe>',
    '<iframe allowfullscreen=""></iframe>',
  ],
  ['<style>.page { display: none }</style>a', 'a'],
  ['<p id="app" popover="auto">a</p>', '<p>a</p>'],
  ['<dialog open="">a</dialog>', 'a'],
  ['<form action="/"><input name="password">a</form>', 'a'],
])('%s becomes %s', (html, clean) => expect(cleanText(html)).toBe(clean))

/** The HTML that the browser shows. */
function show(html: string): string {
  const place = document.createElement('div')
  place.append(cleanHtml(html))
  return place.innerHTML
}

it.each([
  ['<img src="x" width="120">', '<img src="x" width="120" referrerpolicy="no-referrer">'],
  ['<p style="color: red; background-image: url(x)">a</p>', '<p style="color: red;">a</p>'],
  ['<p style="--x: u\\72l(x); background: var(--x)">a</p>', '<p style="">a</p>'],
  ['<p style="background: var(--x, URL(x))">a</p>', '<p style="">a</p>'],
  ['<p style="background-image: var(--x, u\\72l(x))">a</p>', '<p style="">a</p>'],
  ['<table background="x"></table>', '<table></table>'],
  ['<p>a<video src="x"></video><iframe src="x"></iframe><audio src="x"></audio></p>', '<p>a</p>'],
])('shows %s without sending a referrer or loading anything but pictures', (html, shown) =>
  expect(show(html)).toBe(shown),
)

it.each([
  '<p>a<video poster="x" width="90" style="width: 50%; background: url(x)"><source src="x"><embed src="x"></video></p>',
  '<a href="/"><iframe src="https://player.test/1" frameborder="0" allow="autoplay; fullscreen"></iframe></a>',
  '<div style="background: #222 url(x) no-repeat; width: 75rpx"><p style="background-image: url(x)">a</p></div>',
  '<p style="background: linear-gradient(rgb(0,0,0), red), url(data:image/png;base64,AA==); color: red">a</p>',
  '<p style="background: url(&quot;a; (1).png&quot;); --x: url(x); border: var(--x, u\\72l(x))">a</p>',
])('hides what would load in %s, but stores it unchanged', html => {
  const shown = show(withPlaceholders(html))
  expect(show(shown)).toBe(shown) // cut and pasted
  expect(shown).not.toMatch(/<(video|source|embed|iframe)| poster=|[ "]background(-image)?:/)
  expect(cleanText(shown)).toBe(html)
})

it("doesn't restore what other texts or windows claim to have hidden", () => {
  const shown = show(withPlaceholders('<video></video><p style="background: url(x)">a</p>'))
  const forged = shown.replace(/held-\d+/g, 'held-1').replace('%3Cvideo', '%3Cscript')
  expect(forged).toContain('held-1background')
  expect(show(forged)).toBe('<p style="">a</p>')
  expect(cleanText(show(withPlaceholders(forged)))).not.toMatch(/<(video|script)/)
})
