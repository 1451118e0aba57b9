/** What the keyboard can reach in a part of the page, in its order. */
export function focusablesIn(part: Element): HTMLElement[] {
  const candidates = 'button, input, textarea, select, a[href], iframe, [contenteditable="true"], [tabindex]'
  return [...part.querySelectorAll<HTMLElement>(candidates)].filter(
    (element) => element.tabIndex >= 0 && !element.matches(':disabled') && isShown(element),
  )
}

/** Older browsers lack `checkVisibility`. */
const isShown = (element: HTMLElement) =>
  element.checkVisibility?.({ visibilityProperty: true }) ?? element.getClientRects().length > 0
