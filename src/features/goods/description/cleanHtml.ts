import DOMPurify, { type Config } from 'dompurify'
import { t } from '@/language'

/** Elements that the app neither loads nor shows. Descriptions keep them. */
const media = ['video', 'audio', 'iframe', 'embed']

/** Removes what could run, take input or affect the page outside the frame. */
const rules = {
  USE_PROFILES: { html: true },
  FORBID_TAGS: [
    ...['style', 'dialog', 'form', 'fieldset', 'label'],
    ...['input', 'button', 'select', 'textarea', 'option', 'datalist'],
  ],
  FORBID_ATTR: ['id', 'name', 'popover', 'popovertarget', 'popovertargetaction', 'tabindex', 'background'],
} satisfies Config
const stored: Config = {
  ...rules,
  ADD_TAGS: media,
  // Players have many attributes of their own. Only event handlers and embedded documents could run a script.
  ADD_ATTR: (name, tag) => media.includes(tag) && !/^(on|srcdoc$)/.test(name),
}
const shown: Config = { ...rules, FORBID_TAGS: [...rules.FORBID_TAGS, ...media] }

/** Marks what the page holds without loading it. Random, so that no outside text can forge it. */
const held = `held-${crypto.getRandomValues(new Uint32Array(2)).join('')}`
/** The attribute of a placeholder that holds the original. */
const original = `data-${held}`
const placeholder = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 180" width="320" height="180" style="background:#eceef2"><path fill="#68707d" d="m146 68 36 22-36 22z"/></svg>',
)}`

/** Parses HTML without loading or running anything in it. */
const parse = (html: string) => Object.assign(document.createElement('template'), { innerHTML: html })

/** Whether a declaration may load something. A variable or an escaped letter may hide an address. */
const loads = (css: string) => /^\s*--|\\|\b(url|src|image-set|var)\(/i.test(css)

/** The declarations of a style. A semicolon in quotes or brackets doesn't end them. */
const declarations = /(?:"[^"]*"|'[^']*'|\([^()]*\)|[^;])+/g

/** Mark a picture or divider with a line break before or after it. The editor drops some of these, and adds others. */
const breaks = { before: 'data-break-before', after: 'data-break-after' }
/** The next or previous node in the same line. */
function beside(node: Node, to: 'nextSibling' | 'previousSibling'): ChildNode | null {
  const next = node[to]
  if (next) return next instanceof Text && !next.data.trim() ? beside(next, to) : next
  const parent = node.parentElement
  return parent?.matches('a, b, em, font, i, s, span, strong, u') ? beside(parent, to) : null
}
const isBreak = (node: Node | null) => node?.nodeName === 'BR'
/** Whether neither text nor a line break follows in the same line. */
function endsLine(node: Node): boolean {
  const next = beside(node, 'nextSibling')
  return !next || (!isBreak(next) && !next.textContent!.trim() && endsLine(next))
}

/** Replaces media by placeholders, and renames styles that may load something. `cleanText` restores them. */
export function withPlaceholders(html: string): string {
  const template = parse(DOMPurify.sanitize(html, stored))
  const text = template.content
  // The editor knows these elements only as styles.
  for (const table of text.querySelectorAll<HTMLElement>('center table')) table.style.margin ||= 'auto'
  for (const old of text.querySelectorAll('center, font[color]:not([color^="#"])')) {
    const styled = text.ownerDocument.createElement(old.matches('center') ? 'div' : 'span')
    if (old.matches('center')) styled.style.textAlign = 'center'
    else styled.style.color = old.getAttribute('color')!
    styled.append(...old.childNodes)
    old.append(styled)
  }
  for (const element of text.querySelectorAll(media.join())) {
    const box = text.ownerDocument.createElement('img')
    for (const name of ['style', 'width', 'height'])
      if (element.hasAttribute(name)) box.setAttribute(name, element.getAttribute(name)!)
    box.setAttribute(original, encodeURIComponent(element.outerHTML))
    box.src = placeholder
    box.alt = t('own.editor.media')
    element.replaceWith(box)
  }
  for (const element of text.querySelectorAll('[style]')) {
    const hide = (css: string) => (loads(css) ? css.replace(/\S/, `--${held}$&`) : css)
    element.setAttribute('style', element.getAttribute('style')!.replace(declarations, hide))
  }
  for (const picture of text.querySelectorAll('img, hr')) {
    // The editor keeps a line break that text follows: the user may delete it.
    picture.toggleAttribute(breaks.before, isBreak(beside(picture, 'previousSibling')) && endsLine(picture))
    picture.toggleAttribute(breaks.after, isBreak(beside(picture, 'nextSibling')))
  }
  return template.innerHTML
}

/** Cleans HTML to be stored. */
export function cleanText(html: string): string {
  const template = parse(html)
  for (const picture of template.content.querySelectorAll('img, hr')) {
    const [before, after] = [beside(picture, 'previousSibling'), beside(picture, 'nextSibling')]
    if (picture.hasAttribute(breaks.before) && before && !isBreak(before)) picture.before(document.createElement('br'))
    if (picture.hasAttribute(breaks.after)) {
      if (!after) picture.after(document.createElement('br'))
    } else if (isBreak(after) && !beside(after!, 'nextSibling')) after!.remove()
    for (const name of Object.values(breaks)) picture.removeAttribute(name)
  }
  for (const box of template.content.querySelectorAll(`[${original}]`)) {
    const element = parse(decodeURIComponent(box.getAttribute(original)!)).content.firstElementChild!
    const style = box.getAttribute('style') // the user may have aligned or resized it
    if (style) element.setAttribute('style', style)
    box.replaceWith(element)
  }
  return DOMPurify.sanitize(template.innerHTML.replaceAll(`--${held}`, ''), stored)
}

/** Cleans HTML to be shown. To protect the reader, pictures load without a referrer, and nothing else loads. */
export function cleanHtml(html: string): DocumentFragment {
  const text = DOMPurify.sanitize(html, { ...shown, RETURN_DOM_FRAGMENT: true }) ?? new DocumentFragment()
  for (const picture of text.querySelectorAll('img')) picture.referrerPolicy = 'no-referrer'
  // A placeholder that was copied in another window has no original here.
  for (const box of text.querySelectorAll(`[src="${placeholder}"]:not([${original}])`)) box.remove()
  for (const { style } of text.querySelectorAll<HTMLElement>('[style]'))
    for (const name of [...style]) {
      const value = style.getPropertyValue(name) // empty if it comes from a shorthand with a variable
      if (!name.startsWith(`--${held}`) && (!value || loads(`${name}:${value}`))) style.removeProperty(name)
    }
  return text
}
