/** Milliseconds that it takes to see what has newly appeared. */
const unseen = 350
/** The second half of a slow double tap has ended that long after the first began. */
const slowest = 700
/** A finger that means two taps takes at least that long between them. */
const deliberate = 280
/** As far as two taps of one finger are apart, in px. */
const reach = 24
/** As far as a finger moves while it taps. */
const slip = 10

/** Where and when a finger came down last, and on what. */
let touch = { x: -reach, y: -reach, time: -slowest, target: window as EventTarget | null, isFinger: false }
/** The last one that became a tap. */
let tap = touch
/** What takes taps for a moment in place of what stands below it. */
const shields = new WeakSet<EventTarget>()
/** The same for fingers. They may begin to scroll there, so that nothing lies over these places. */
const closed = new Set<DOMRect>()
let isClosed = false
let latest: { remove(): void } | undefined

/**
 * The second half of a double tap is meant for what was there when the finger came down first. So what takes the place of
 * something tapped can't be tapped for a moment: a page, a dialog, another button, the next entry of a list. Such an entry
 * needs a `key` of its own, or it takes over the element of the one before.
 *
 * Some ways are gone several steps at once, such as Back. Their buttons say so by `data-step`: where the same step stands
 * again, the next tap is meant for it.
 */
const watch = new MutationObserver(look)

window.addEventListener(
  'pointerdown',
  ({ clientX: x, clientY: y, target, pointerType }) => {
    touch = { x, y, time: performance.now(), target, isFinger: pointerType === 'touch' }
    isClosed = [...closed].some(
      ({ left, right, top, bottom }) => x > left && x < right && y > top && y < bottom,
    )
  },
  true,
)
window.addEventListener(
  'touchend',
  (event) => {
    const { clientX: x, clientY: y } = event.changedTouches[0]!
    // After scrolling, a `touchend` can't be held up. A finger that has moved, as for a drawing, was no tap.
    if (!isClosed || !event.cancelable || Math.hypot(x - touch.x, y - touch.y) > slip) return
    event.preventDefault()
    event.stopImmediatePropagation()
    repeatStep()
  },
  { capture: true, passive: false },
)
window.addEventListener(
  'click',
  ({ detail }) => {
    // Keys click, too.
    if (!detail || shields.has(touch.target!)) return
    tap = touch
    watch.observe(document, { subtree: true, childList: true, attributes: true })
    // Some buttons appear as soon as their field has the focus.
    look()
  },
  true,
)
// What changes after the user has scrolled or typed no longer follows from the tap.
for (const event of ['touchmove', 'wheel', 'keydown']) {
  window.addEventListener(event, () => watch.disconnect(), { capture: true, passive: true })
}

function look() {
  if (document.elementFromPoint(tap.x, tap.y) !== tap.target) shieldLastTap()
}

/** For what comes later than that, when the user may have tapped again. The keyboard and all other places answer at once. */
export function shieldLastTap(longest = slowest) {
  watch.disconnect()
  latest?.remove()
  const place = new DOMRect(tap.x - reach, tap.y - reach, 2 * reach, 2 * reach)
  latest = shield(place, Math.max(unseen, tap.time + longest - performance.now()))
}

/** For a dialog that closes: the next tap may still be meant for another of its buttons. */
export const shieldPlaceOf = (part: Element) => void shield(part.getBoundingClientRect(), unseen)

function shield(place: DOMRect, duration: number) {
  if (touch.isFinger) {
    const remove = () => void closed.delete(place)
    closed.add(place)
    setTimeout(remove, duration)
    return { remove }
  }
  const { left, top, width, height } = place
  const own = document.createElement('div')
  const sizes = { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` }
  Object.assign(own.style, { ...sizes, position: 'fixed', zIndex: '9999' })
  // The focus stays where it is.
  own.addEventListener('mousedown', (event) => event.preventDefault())
  own.addEventListener('click', repeatStep)
  shields.add(own)
  document.body.append(own)
  setTimeout(() => own.remove(), duration)
  return own
}

function repeatStep() {
  const pause = touch.time - tap.time
  // Faster is a double tap. Slower, the user wants to see first where the former step has led.
  if (pause < deliberate || pause > slowest) return
  const below = document.elementsFromPoint(touch.x, touch.y).find((place) => !shields.has(place))
  const step = stepOf(below)
  if (!step || step.dataset.step !== stepOf(tap.target)?.dataset.step) return
  tap = { ...touch, target: step }
  step.click()
}

const stepOf = (place: unknown) =>
  place instanceof Element ? place.closest<HTMLElement>('[data-step]') : null
