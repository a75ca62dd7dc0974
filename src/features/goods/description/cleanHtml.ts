import DOMPurify from 'dompurify'

/**
 * The elements of an HTML text without whatever could run, be filled in or leave its frame: scripts, forms, style sheets,
 * and what the browser shows above the whole page.
 */
export const cleanHtml = (html: string): DocumentFragment =>
  DOMPurify.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: [
      ...['style', 'dialog', 'form', 'fieldset', 'label'],
      ...['input', 'button', 'select', 'textarea', 'option', 'datalist'],
    ],
    FORBID_ATTR: ['id', 'name', 'popover', 'popovertarget', 'popovertargetaction', 'tabindex'],
    RETURN_DOM_FRAGMENT: true,
  }) ?? new DocumentFragment()
