import type { ObjectDirective } from 'vue'

/** Lists that have just been scrolled: of several chosen rows, the first is shown. */
const shown = new WeakSet<Element>()

/** Scrolls a list to what is chosen in it, unless it has been scrolled before. */
export function showChosen(list: Element, { top, bottom }: { top: number; bottom: number }) {
  if (list.scrollTop || shown.has(list)) return
  shown.add(list)
  queueMicrotask(() => shown.delete(list))
  const seen = list.getBoundingClientRect()
  if (bottom > seen.bottom) list.scrollTop = (top + bottom - seen.top - seen.bottom) / 2
}

/** For a row: whether it is chosen as its list appears. */
export const vInSight: ObjectDirective<HTMLElement, boolean | undefined> = {
  mounted(row, { value }) {
    const list = value && findScroller(row)
    if (list) showChosen(list, row.getBoundingClientRect())
  },
}

function findScroller({ parentElement }: Element): Element | undefined {
  if (!parentElement) return undefined
  return /auto|scroll/.test(getComputedStyle(parentElement).overflowY)
    ? parentElement
    : findScroller(parentElement)
}
