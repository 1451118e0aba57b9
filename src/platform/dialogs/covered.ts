/** The dialogs and drawers that are open, the newest last. */
const open: HTMLElement[] = []

/**
 * Puts what lies below a dialog out of reach, until it closes: the arrows above an iPhone's keyboard would lead there, and
 * what is typed would land there unseen. Toasts stay, and so do dialogs above.
 */
export function coverBelow(dialog: HTMLElement) {
  open.push(dialog)
  settle()
  return () => {
    open.splice(open.indexOf(dialog), 1)
    settle()
  }
}

/** The dialog or drawer that the user is in. */
export const topDialog = () => open.findLast((dialog) => !dialog.closest('[inert]'))

function settle() {
  const parts = [...document.querySelectorAll('.page > :not(.page-overlays)'), ...open]
  for (const part of parts) {
    const isCovered = open.some((dialog) => covers(dialog, part))
    part.toggleAttribute('inert', isCovered)
  }
}

/** A drawer belongs to its page, and other pages may open above it. What belongs to none stands above them all. */
function covers(dialog: HTMLElement, part: Element) {
  const page = dialog.closest('.page')
  const partsPage = part.closest('.page')
  if (page !== partsPage) return !page
  return open.indexOf(dialog) > open.indexOf(part as HTMLElement)
}

// Safari of iOS 15.4 doesn't know `inert`.
document.addEventListener('focusin', ({ target }) => {
  if ((target as Element).closest('[inert]')) topDialog()?.focus()
})
