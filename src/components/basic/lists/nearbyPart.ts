import { useEventListener, useResizeObserver } from '@vueuse/core'
import { shallowRef } from 'vue'
import { pxToRpx } from '@/platform'

interface ElementRef {
  readonly value: HTMLElement | null | undefined
}

/**
 * The part of a long list or a large grid that is worth drawing: what the user sees of it in its scroller, and enough
 * around it that a quick scroll meets no gaps. In responsive pixels from its own corner.
 */
export function useNearbyPart(whole: ElementRef, scroller: ElementRef, margin: number) {
  // A phone's screen, until it is measured.
  const part = shallowRef({ left: -margin, right: 750 + margin, top: -margin, bottom: 1400 + margin })
  let top: number | undefined
  let landing: ReturnType<typeof setTimeout> | undefined

  function follow() {
    clearTimeout(landing)
    landing = undefined
    if (!whole.value || !scroller.value) return
    const own = whole.value.getBoundingClientRect()
    const seen = scroller.value.getBoundingClientRect()

    const moved = Math.abs(own.top - (top ?? own.top))
    top = own.top
    // What flies by at half a screen in each frame can't be read. The list is drawn again where the flight ends.
    if (moved > seen.height / 2) return void (landing = setTimeout(follow, 50))

    part.value = {
      left: pxToRpx(seen.left - own.left) - margin,
      right: pxToRpx(seen.right - own.left) + margin,
      top: pxToRpx(seen.top - own.top) - margin,
      bottom: pxToRpx(seen.bottom - own.top) + margin,
    }
  }
  useEventListener(() => scroller.value, 'scroll', follow, { passive: true })
  // A list grows while it is scrolled to its end. That alone brings nothing new into sight.
  useResizeObserver(
    () => [scroller.value, whole.value],
    () => landing ?? follow(),
  )

  return { part, follow }
}
