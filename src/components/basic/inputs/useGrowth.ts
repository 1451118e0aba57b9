import { useResizeObserver } from '@vueuse/core'
import { watch, type Ref } from 'vue'

/** Makes a textarea as high as its text. `root` is the field that it stands in. */
export function useGrowth(
  root: Readonly<Ref<HTMLElement | null>>,
  area: () => HTMLElement | null,
  text: Readonly<Ref<string>>,
) {
  function grow() {
    const input = area()
    if (!input || !root.value) return
    // To be measured, it shrinks. The page would scroll if its place shrank, too.
    root.value.style.minHeight = `${root.value.offsetHeight}px`
    input.style.height = 'auto'
    input.style.height = `${input.scrollHeight}px`
    root.value.style.minHeight = ''
  }
  watch(text, grow, { flush: 'post' })
  // It can't be measured before it is seen, and a turned phone has other lines. An empty one is as high as its rows: to measure
  // many at once would hold up a long form.
  useResizeObserver(area, () => text.value && grow())
}
