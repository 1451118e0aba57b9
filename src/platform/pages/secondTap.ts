/** Milliseconds in which nobody has seen yet what stands somewhere now. */
const unseen = 350
/** As far as two taps of one finger are apart, in px. */
const reach = 24

/** Where a finger came down last, and on what. */
let touch = { x: -reach, y: -reach, target: null as EventTarget | null }
/** The last one that became a tap. */
let tap = touch
let shield: HTMLElement | undefined

/**
 * The second half of a double tap is meant for what was there when the finger came down first. So what takes the place of
 * something tapped can't be tapped for a moment: a page, a dialog, another button, the next entry of a list.
 */
const watch = new MutationObserver(look)

window.addEventListener(
  'pointerdown',
  ({ clientX: x, clientY: y, target }) => (touch = { x, y, target }),
  true,
)
window.addEventListener(
  'click',
  ({ detail }) => {
    // Keys click, too.
    if (!detail || touch.target === shield) return
    tap = touch
    watch.observe(document, { subtree: true, childList: true, attributes: true })
    // Some buttons appear as soon as their field has the focus.
    look()
  },
  true,
)
// Whoever scrolls moves things away by themselves.
for (const event of ['touchmove', 'wheel']) {
  window.addEventListener(event, () => watch.disconnect(), { capture: true, passive: true })
}

function look() {
  if (document.elementFromPoint(tap.x, tap.y) !== tap.target) shieldLastTap()
}

/** For what comes later than that, when the user may have tapped again. The keyboard and all other places answer at once. */
export function shieldLastTap() {
  watch.disconnect()
  shield?.remove()
  const own = document.createElement('div')
  Object.assign(own.style, {
    position: 'fixed',
    left: `${tap.x - reach}px`,
    top: `${tap.y - reach}px`,
    width: `${2 * reach}px`,
    height: `${2 * reach}px`,
    zIndex: '9999',
  })
  // The focus stays where it is.
  own.addEventListener('mousedown', (event) => event.preventDefault())
  document.body.append((shield = own))
  setTimeout(() => own.remove(), unseen)
}
