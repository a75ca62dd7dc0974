import DOMPurify, { type Config } from 'dompurify'
import { t } from '@/language'

/** Elements that the app neither loads nor shows. Descriptions keep them. */
const media = ['video', 'audio', 'iframe', 'embed', 'svg']
/** Attributes that would load something or affect the page outside the frame. Descriptions keep them. */
const hiddenAttributes = ['background', 'id', 'name']

/** For stored HTML: removes what could run, take input or restyle the page. */
const stored: Config = {
  USE_PROFILES: { html: true, svg: true },
  ADD_TAGS: ['iframe', 'embed'],
  // Players have many attributes of their own. Only event handlers and embedded documents could run a script.
  ADD_ATTR: (name, tag) => /^(video|audio|iframe|embed)$/.test(tag) && !/^(on|srcdoc$)/.test(name),
  FORBID_TAGS: [
    ...['style', 'dialog', 'form', 'fieldset', 'label'],
    ...['input', 'button', 'select', 'textarea', 'option', 'datalist'],
  ],
  FORBID_ATTR: ['popover', 'popovertarget', 'popovertargetaction', 'tabindex'],
}
/** For HTML in the page. */
const shown: Config = {
  USE_PROFILES: { html: true },
  FORBID_TAGS: [...stored.FORBID_TAGS!, ...media],
  FORBID_ATTR: [...stored.FORBID_ATTR!, ...hiddenAttributes],
}

/** Begins the names under which the page holds what it must not load. Random, so that no outside text can forge them. */
const held = `held-${crypto.getRandomValues(new Uint32Array(2)).join('')}-`
const original = `data-${held}html`
const placeholder = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 180" width="320" height="180" style="background:#eceef2"><path fill="#68707d" d="m146 68 36 22-36 22z"/></svg>',
)}`

/** Parses HTML without loading or running anything in it. */
const parse = (html: string) => Object.assign(document.createElement('template'), { innerHTML: html })

/** Whether a style may load something. A custom property (`--x`) or an escaped letter may hide an address. */
const loads = (name: string, value: string) => name.startsWith('--') || /\\|\b(url|src|image-set)\(/i.test(value)

/** The declarations of a style. A semicolon in quotes or brackets doesn't end them. */
const declarations = /(?:"[^"]*"|'[^']*'|\([^()]*\)|[^;])+/g

/** Replaces media by placeholders, and renames styles and attributes that the app hides. `cleanText` restores them all. */
export function withPlaceholders(html: string): string {
  const template = parse(DOMPurify.sanitize(html, stored))
  const text = template.content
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
    const style = element.getAttribute('style')!
    const hide = (it: string) => (loads(it.trim(), it) ? it.replace(/\S/, `--${held}$&`) : it)
    element.setAttribute('style', style.replace(declarations, hide))
  }
  for (const name of hiddenAttributes)
    for (const element of text.querySelectorAll(`[${name}]`))
      element.setAttribute(`data-${held}${name}`, element.getAttribute(name)!)
  return template.innerHTML
}

/** Cleans HTML to be stored. */
export function cleanText(html: string): string {
  const template = parse(html)
  for (const box of template.content.querySelectorAll(`[${original}]`)) {
    const element = parse(decodeURIComponent(box.getAttribute(original)!)).content.firstElementChild!
    const style = box.getAttribute('style') // the user may have aligned or resized it
    if (style) element.setAttribute('style', style)
    box.replaceWith(element)
  }
  return DOMPurify.sanitize(template.innerHTML.replace(new RegExp(`(data-|--)${held}`, 'g'), ''), stored)
}

/** Cleans HTML to be shown. To protect the reader, pictures load without a referrer, and nothing else loads. */
export function cleanHtml(html: string): DocumentFragment {
  const text = DOMPurify.sanitize(html, { ...shown, RETURN_DOM_FRAGMENT: true }) ?? new DocumentFragment()
  for (const picture of text.querySelectorAll('img')) picture.referrerPolicy = 'no-referrer'
  // A placeholder that was copied in another window has no original here.
  for (const box of text.querySelectorAll(`[src="${placeholder}"]:not([${original}])`)) box.remove()
  for (const { style } of text.querySelectorAll<HTMLElement>('[style]')) {
    const all = style.cssText // if a shorthand has a `var()`, only this has its value
    for (const name of [...style])
      if (!name.startsWith(`--${held}`) && loads(name, style.getPropertyValue(name) || all)) style.removeProperty(name)
  }
  return text
}
