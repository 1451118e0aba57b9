import { useEventListener, useResizeObserver } from '@vueuse/core'
import { nextTick, type Ref } from 'vue'
import { rpxToPx } from '../device/system'

/** Keeps what was scrolled to in sight when the phone is turned, which draws everything larger or smaller. */
export function useKeptPlaces(frame: Readonly<Ref<HTMLElement | undefined>>) {
  const places = new WeakMap<Element, number>()
  let size = 0

  useEventListener(
    frame,
    'scroll',
    ({ target }) => places.set(target as Element, (target as Element).scrollTop),
    { capture: true, passive: true },
  )

  useResizeObserver(frame, async () => {
    const growth = rpxToPx(1) / (size || rpxToPx(1))
    size = rpxToPx(1)
    if (growth === 1) return
    const scrolled = [...frame.value!.querySelectorAll('*')].flatMap((part) => {
      const place = places.get(part)
      return place ? { part, place: place * growth } : []
    })
    // Long lists work out their height anew.
    await nextTick()
    for (const { part, place } of scrolled) part.scrollTop = place
  })
}
