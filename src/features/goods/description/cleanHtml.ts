import DOMPurify, { type Config } from 'dompurify'

const rules: Config = {
  USE_PROFILES: { html: true },
  FORBID_TAGS: [
    ...['style', 'dialog', 'form', 'fieldset', 'label'],
    ...['input', 'button', 'select', 'textarea', 'option', 'datalist'],
  ],
  FORBID_ATTR: ['id', 'name', 'popover', 'popovertarget', 'popovertargetaction', 'tabindex', 'background'],
}

/** An HTML text without whatever could run, be filled in or leave its frame, as it is stored. */
export const cleanText = (html: string): string => DOMPurify.sanitize(html, rules)

/** Whether a style may load something. */
const loads = (name: string, value: string) => name.startsWith('--') || /\b(url|src|image-set)\(/.test(value)

/**
 * Its elements, to be shown. Strangers wrote it, and learn nothing of who reads it: pictures are asked for without a word
 * about where they stand, and styles load none.
 */
export function cleanHtml(html: string): DocumentFragment {
  const text = DOMPurify.sanitize(html, { ...rules, RETURN_DOM_FRAGMENT: true }) ?? new DocumentFragment()
  for (const picture of text.querySelectorAll('img')) picture.referrerPolicy = 'no-referrer'
  for (const { style } of text.querySelectorAll<HTMLElement>('[style]'))
    for (const name of [...style]) if (loads(name, style.getPropertyValue(name))) style.removeProperty(name)
  return text
}
