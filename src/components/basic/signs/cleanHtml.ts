import createPurifier from 'dompurify'

const purifier = createPurifier()

purifier.addHook('afterSanitizeAttributes', (node) => {
  const element = node as HTMLElement
  // Nothing may leave its place and lie over the app.
  element.style.removeProperty('position')
  if (element.tagName === 'IMG' && !element.hasAttribute('alt')) element.setAttribute('alt', '')
  if (element.tagName === 'A') {
    // A link opens in a window of its own, which can't reach back.
    element.setAttribute('target', '_blank')
    element.setAttribute('rel', 'noopener noreferrer')
  }
})

const shown = {
  USE_PROFILES: { html: true },
  FORBID_TAGS: ['style', 'form', 'input', 'button', 'textarea', 'select', 'dialog'],
  FORBID_ATTR: ['id', 'name', 'class', 'popover'],
}

/** HTML from outside without scripts, handlers, frames, forms or script addresses. */
export function cleanHtml(source: string): string {
  return purifier.sanitize(source, shown)
}

/** In a text that is being edited, frames and classes stay, too: a computer shows them. */
export function cleanOwnText(source: string): string {
  return purifier.sanitize(source, {
    ...shown,
    ADD_TAGS: ['iframe'],
    ADD_ATTR: ['allow', 'allowfullscreen', 'colwidth', 'frameborder', 'sandbox', 'scrolling'],
    FORBID_ATTR: ['id', 'name', 'popover'],
  })
}

/** Of HTML that anybody may have sent, only simple text and links to web pages are left. */
export function cleanMessage(source: string): string {
  return purifier.sanitize(source, {
    ALLOWED_TAGS: ['a', 'b', 'br', 'div', 'em', 'i', 'li', 'ol', 'p', 'span', 'strong', 'u', 'ul'],
    ALLOWED_ATTR: ['href'],
    ALLOWED_URI_REGEXP: /^https?:\/\//i,
  })
}
