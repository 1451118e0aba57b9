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

/** Where and when a finger or the mouse came down last, and on what. */
let touch = {
  x: -reach,
  y: -reach,
  /** When the page was told of it. */
  time: -slowest,
  /** When it happened, by the clock of events. That is earlier on a busy phone. */
  timeStamp: -slowest,
  target: window as EventTarget | null,
  isMouse: true,
}
/** The last one that became a tap. */
let tap = touch
/** What lies over places that take no taps for a moment. */
const shields = new WeakSet<EventTarget>()
/** The same for fingers. They may begin to scroll there, so that nothing lies over these places. */
const closed = new Set<DOMRect>()
let wasClosed = false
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
  ({ clientX: x, clientY: y, timeStamp, target, pointerType }) => {
    touch = { x, y, time: performance.now(), timeStamp, target, isMouse: pointerType === 'mouse' }
    wasClosed = isClosed()
  },
  true,
)
// Pictures in full take taps by the touch alone.
window.addEventListener(
  'touchend',
  (event) => {
    const { clientX: x, clientY: y } = event.changedTouches[0]!
    if (comesTooSoon() && Math.hypot(x - touch.x, y - touch.y) < slip) event.stopImmediatePropagation()
  },
  true,
)
// The focus stays where it is.
window.addEventListener('mousedown', (event) => comesTooSoon() && event.preventDefault(), true)
window.addEventListener(
  'click',
  (event) => {
    // Keys click, too, and labels hand a tap on to their field.
    if (!event.detail || tap === touch) return
    if (comesTooSoon()) {
      event.preventDefault()
      event.stopImmediatePropagation()
      repeatStep()
      return
    }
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
  const own = touch.isMouse ? cover(place) : close(place)
  // A busy phone shows late what stands there now, and only then tells of fingers that came down meanwhile.
  requestAnimationFrame(() => setTimeout(() => own.remove(), duration))
  return own
}

function close(place: DOMRect) {
  closed.add(place)
  return { remove: () => void closed.delete(place) }
}

function cover({ left, top, width, height }: DOMRect) {
  const own = document.createElement('div')
  const sizes = { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` }
  Object.assign(own.style, { ...sizes, position: 'fixed', zIndex: '9999' })
  shields.add(own)
  document.body.append(own)
  return own
}

/** Also where a place was closed while the finger was down: it came down on what stood there before. */
const comesTooSoon = () => wasClosed || isClosed()

function isClosed() {
  const { x, y, target } = touch
  const isInside = ({ left, right, top, bottom }: DOMRect) => x > left && x < right && y > top && y < bottom
  return shields.has(target!) || [...closed].some(isInside)
}

function repeatStep() {
  const pause = touch.timeStamp - tap.timeStamp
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
