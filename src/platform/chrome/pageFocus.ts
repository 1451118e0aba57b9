import { nextTick, watch, type Ref } from 'vue'

/**
 * Leads the keyboard and the screen reader along with the pages: to the heading of a page that has opened, and back to
 * where the user was on one that they return to.
 */
export function useFocusOnShow(
  root: Readonly<Ref<HTMLElement | null>>,
  { isShown, isReady }: { isShown: () => boolean; isReady: () => boolean },
) {
  let left: Element | null = null

  watch(isShown, (shown) => {
    if (!shown) left = root.value?.contains(document.activeElement) ? document.activeElement : null
  })

  watch(
    () => isShown() && isReady(),
    async (shown) => {
      // What can't be seen yet can't have the focus.
      await new Promise((visible) => setTimeout(visible, 50))
      // The page, or a dialog, may have chosen a place itself. What lies below keeps the focus for a moment, and a menu
      // that has led here gives it to the page as a whole.
      const { activeElement } = document
      const isFree =
        activeElement === document.body || activeElement === root.value || activeElement?.closest('[inert]')
      if (!shown || !isFree) return
      const place = left?.isConnected ? left : root.value?.querySelector('h1')
      if (place instanceof HTMLElement) focus(place)
      else if (root.value) focus(root.value)
    },
    { immediate: true },
  )
}

/** Leads to the first field of the page that a refused submit complains about. */
export async function focusMistake({ currentTarget }: Event) {
  await nextTick()
  const page = currentTarget as HTMLElement
  // A dialog that tells what is wrong has taken the focus, and gives it back.
  if (document.activeElement?.closest('.dialogs')) return
  page.querySelector<HTMLElement>('[aria-invalid="true"], [data-invalid="true"]')?.focus()
}

/** Leads to the heading of the page that is shown. */
export function focusTopPage() {
  const page = document.querySelector<HTMLElement>('.page:not([inert])')
  const place = page?.querySelector('h1') ?? page
  if (place) focus(place)
}

function focus(place: HTMLElement) {
  if (place.tabIndex < 0) place.tabIndex = -1
  place.focus({ preventScroll: true })
}
