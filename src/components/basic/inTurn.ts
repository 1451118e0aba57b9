import { nextTick } from 'vue'

/** Milliseconds. The browser needs the other half of a frame to lay out and paint. */
const halfFrame = 8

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
    if (performance.now() - start > halfFrame) break
  }
  isWorking = waiting.size > 0
  if (isWorking) requestAnimationFrame(work)
}
