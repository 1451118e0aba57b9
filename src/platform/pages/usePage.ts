import { inject, onScopeDispose, type InjectionKey } from 'vue'
import type { BackHandler, OpenedPage, PageEvents } from './page'
import { addBackHandler, changeAddress } from './stack'

export const pageKey: InjectionKey<OpenedPage> = Symbol('page')

/** The page that the calling component stands on, whether it is on top or not. */
export function usePage() {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage() is for components of a page')

  /** Listens for as long as the calling component lives. */
  function on<Name extends keyof PageEvents>(name: Name, listener: (payload: PageEvents[Name]) => void) {
    onScopeDispose(page!.events.on(name, listener))
  }

  return {
    ...page,
    onShow: (listener: () => void) => on('show', listener),
    onHide: (listener: () => void) => on('hide', listener),
    onUnload: (listener: () => void) => on('unload', listener),
    /** The page ends the refresh by `stopPullDown`. */
    onPullDown: (listener: () => void) => on('pullDown', listener),
    onTitleButton: (listener: (button: PageEvents['titleButton']) => void) => on('titleButton', listener),
    onSearchInput: (listener: (text: string) => void) => on('searchInput', listener),
    onSearchConfirm: (listener: (text: string) => void) => on('searchConfirm', listener),

    /** Takes the back arrow, key and gesture; the handler returns true to stay. The latest handler is asked first. */
    onBack: (handler: BackHandler) => onScopeDispose(addBackHandler(page, handler)),

    /** What a reload opens in place of the page's first address. */
    changeAddress: (address: string) => changeAddress(page, address),

    stopPullDown() {
      page.state.refreshing = false
    },
  }
}
