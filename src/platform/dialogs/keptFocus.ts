import { useEventListener, useMutationObserver } from '@vueuse/core'
import type { Ref } from 'vue'
import { focusablesIn } from './focusables'

/** Goes on with the nearest button when what had the focus gives way to something else. A field would open the keyboard. */
export function useKeptFocus(
  root: Readonly<Ref<HTMLElement | null | undefined>>,
  hasLostFocus: () => boolean,
  isFollowed: (place: Element) => boolean = () => true,
) {
  /** What has the focus, and all that it stands in. */
  let trail: Element[] = []

  useEventListener(root, 'focusin', ({ target }) => {
    trail = []
    if (!isFollowed(target as Element)) return
    for (let part = target as Element | null; part && part !== root.value; part = part.parentElement)
      trail.push(part)
  })

  /** When the user has moved on, nothing is followed. An element that is being removed is gone a moment later. */
  useEventListener(root, 'focusout', () =>
    queueMicrotask(() => {
      if (trail[0]?.isConnected && !root.value?.contains(document.activeElement)) trail = []
    }),
  )

  useMutationObserver(
    root as Ref<HTMLElement | undefined>,
    () => {
      if (!trail.length || trail[0]!.isConnected || !hasLostFocus()) return
      const part = trail.find((each) => each.isConnected) ?? root.value!
      const next = focusablesIn(part).find((place) => place.matches('button')) ?? root.value!
      next.focus({ preventScroll: true })
    },
    { childList: true, subtree: true },
  )
}
