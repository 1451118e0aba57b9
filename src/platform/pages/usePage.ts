import { inject, onScopeDispose, watchEffect, type InjectionKey } from 'vue'
import type { PageAddress } from './address'
import type { ChannelEnd } from './channel'
import type { ArgumentsOf, ButtonsOf, HearsOf, PagePath, TellsOf } from './contract'
import type { BackHandler, OpenedPage, PageEvents } from './page'
import type { TitleBarButton } from './route'
import { addBackHandler, changeAddress, topPage } from './stack'

export const pageKey: InjectionKey<OpenedPage> = Symbol('page')

/** What a title-bar button does and, where that changes, how it looks. */
export type ButtonAction = (() => unknown) | { tap: () => unknown; look: () => Partial<TitleBarButton> }

/**
 * The page that the calling component stands on, whether it is on top or not. A page names its own path and gets its
 * arguments, buttons and events by that.
 */
export function usePage<Path extends PagePath = never>() {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage() is for components of a page')

  /** Listens for as long as the calling component lives. */
  function on<Name extends keyof PageEvents>(name: Name, listener: (payload: PageEvents[Name]) => void) {
    onScopeDispose(page!.events.on(name, listener))
  }

  return {
    ...page,
    query: page.query as Readonly<Partial<ArgumentsOf<Path>>>,
    channel: page.channel as ChannelEnd<TellsOf<Path>, HearsOf<Path>>,

    /** What the opener has sent along. It comes before the page is drawn, and is gone after a reload. */
    received<Event extends keyof HearsOf<Path> & string>(event: Event): HearsOf<Path>[Event] | undefined {
      let payload: HearsOf<Path>[Event] | undefined
      const stop = page.channel.on(event as never, (sent) => (payload = sent))
      stop()
      return payload
    },

    /** For what follows an answer: false when the user has left meanwhile, or opened something above. */
    isOnTop: () => topPage.value?.id === page.id,

    onShow: (listener: () => void) => on('show', listener),
    onHide: (listener: () => void) => on('hide', listener),
    onUnload: (listener: () => void) => on('unload', listener),
    /** The page ends the refresh by `stopPullDown`. */
    onPullDown: (listener: () => void) => on('pullDown', listener),
    onSearchInput: (listener: (text: string) => void) => on('searchInput', listener),
    onSearchConfirm: (listener: (text: string) => void) => on('searchConfirm', listener),

    /** Brings the buttons of the title bar to life. Those without an action are for other pages of the same route, and hidden. */
    titleButtons(actions: Partial<Record<ButtonsOf<Path>, ButtonAction>>) {
      const actionOf = ({ id }: TitleBarButton) => actions[id as ButtonsOf<Path>]
      on('titleButton', (button) => {
        const action = actionOf(button)
        void (typeof action === 'function' ? action() : action?.tap())
      })
      watchEffect(() => {
        page.titleBar.buttons = (page.route.buttons ?? []).map((button) => {
          const action = actionOf(button)
          if (!action) return { ...button, hidden: true }
          return typeof action === 'function' ? button : { ...button, ...action.look() }
        })
      })
    },

    /** Takes the back arrow, key and gesture; the handler returns true to stay. The latest handler is asked first. */
    onBack: (handler: BackHandler) => onScopeDispose(addBackHandler(page, handler)),

    /** What a reload opens in place of the page's first address. */
    changeAddress: (address: PageAddress<Path>) => changeAddress(page, address),

    stopPullDown() {
      page.state.refreshing = false
    },
  }
}
