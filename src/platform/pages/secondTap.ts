/** Milliseconds in which nobody has seen yet what has opened. */
const unseen = 350
/** As far as two taps of one finger are apart, in px. */
const reach = 24

let shield: HTMLElement | undefined
let tap = { x: -reach, y: -reach }

window.addEventListener('click', ({ detail, clientX: x, clientY: y }) => detail && (tap = { x, y }), true)

/**
 * Call it when something opens or closes. A second quick tap was meant for what was there before: for a moment, the place of
 * the last tap takes none. The keyboard and all other places answer at once.
 */
export function shieldLastTap() {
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
  document.body.append((shield = own))
  setTimeout(() => own.remove(), unseen)
}
