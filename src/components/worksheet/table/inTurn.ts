import { nextTick } from 'vue'

/** How many milliseconds of a frame go into drawing; the browser needs as much again to lay out and paint. */
const share = 4

const waiting = new Set<() => void>()
let isWorking = false

/**
 * Makes a change that draws a part of a long list or grid, in this frame or in one of the next: however much a quick
 * scroll brings into sight, the phone goes on answering. Asked for again before its turn came, it is made once.
 */
export function inTurn(change: () => void) {
  waiting.add(change)
  if (isWorking) return
  isWorking = true
  requestAnimationFrame(work)
}

async function work(start: number) {
  for (const change of waiting) {
    waiting.delete(change)
    change()
    await nextTick()
    if (performance.now() - start > share) break
  }
  isWorking = waiting.size > 0
  if (isWorking) requestAnimationFrame(work)
}
