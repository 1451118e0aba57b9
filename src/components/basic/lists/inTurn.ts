import { nextTick } from 'vue'

/** Milliseconds of a frame's sixteen. To lay out and paint what was drawn takes the browser longer than to draw it. */
const share = 4

const waiting = new Set<() => void>()
let isWorking = false

/**
 * Makes a change that draws a part of a long list or grid, in this frame or in one of the next: however much a quick
 * scroll brings into sight, the phone goes on answering. Asked for again before its turn came, it is made once.
 */
export function drawInTurn(change: () => void) {
  waiting.add(change)
  if (isWorking) return
  isWorking = true
  requestAnimationFrame(work)
}

/** For a part that has gone before its turn came. */
export function giveUpTurn(change: () => void) {
  waiting.delete(change)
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
