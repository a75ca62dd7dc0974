import DOMPurify, { type Config } from 'dompurify'

const rules: Config = {
  USE_PROFILES: { html: true },
  FORBID_TAGS: [
    ...['style', 'dialog', 'form', 'fieldset', 'label'],
    ...['input', 'button', 'select', 'textarea', 'option', 'datalist'],
  ],
  FORBID_ATTR: ['id', 'name', 'popover', 'popovertarget', 'popovertargetaction', 'tabindex', 'background'],
}

/** Removes HTML that could run, take input or affect the page outside the frame that shows it (`RichText`). */
export const cleanText = (html: string): string => DOMPurify.sanitize(html, rules)

/** Whether a style may load something. A custom property (`--x`) may hide an address. */
const loads = (name: string, value: string) => name.startsWith('--') || /\b(url|src|image-set)\(/.test(value)

/** Cleans HTML to be shown. To protect the reader, pictures load without a referrer, and styles load nothing. */
export function cleanHtml(html: string): DocumentFragment {
  const text = DOMPurify.sanitize(html, { ...rules, RETURN_DOM_FRAGMENT: true }) ?? new DocumentFragment()
  for (const picture of text.querySelectorAll('img')) picture.referrerPolicy = 'no-referrer'
  for (const { style } of text.querySelectorAll<HTMLElement>('[style]'))
    for (const name of [...style]) if (loads(name, style.getPropertyValue(name))) style.removeProperty(name)
  return text
}
