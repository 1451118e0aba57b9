import { reactive, shallowReactive, shallowRef, type ShallowRef } from 'vue'
import { EventBus } from '../device/events'
import { readAddress, type PageQuery } from './address'
import { createChannel, type ChannelEnd } from './channel'
import type { ChromeColor, Route, TitleBarButton, TitleBarSearch } from './route'

export interface TitleBarState {
  title: string
  background?: ChromeColor
  color?: ChromeColor
  buttons: TitleBarButton[]
  search?: TitleBarSearch
  hideBackButton: boolean
}

export interface PageEvents {
  /** The page has come on top, or its user back to the window. */
  show: void
  hide: void
  unload: void
  pullDown: void
  /** A title-bar button was tapped. */
  titleButton: TitleBarButton
  /** The text in the title bar's search input changed, or was confirmed. */
  searchInput: string
  searchConfirm: string
}

/** Called when the user goes back; true means that the page has dealt with it and stays. */
export type BackHandler = () => boolean | void | Promise<boolean | void>

/** One opened page. The same route can be open several times, each with its own state. */
export interface OpenedPage {
  readonly id: number
  readonly route: Route
  address: string
  readonly query: PageQuery
  readonly titleBar: TitleBarState
  readonly events: EventBus<PageEvents>
  readonly backHandlers: Set<BackHandler>
  /** The opened page's end of the line to its opener, and the opener's. */
  readonly channel: ChannelEnd
  readonly openerChannel: ChannelEnd
  /** Drawers and dialogs of the page are drawn into this element, above its title bar. */
  readonly overlays: ShallowRef<HTMLElement | undefined>
  /** The element that scrolls when the page does. */
  readonly scroller: ShallowRef<HTMLElement | undefined>
  /** `typedInto`: the user has typed something on the page, saved or not. `leaving`: they go back once it is saved. */
  readonly state: { refreshing: boolean; pullDownRefresh: boolean; typedInto: boolean; leaving: boolean }
}

let opened = 0

export function createPage(route: Route, address: string): OpenedPage {
  const { opener, opened: own } = createChannel()
  return {
    id: ++opened,
    route,
    address,
    query: readAddress(address).query,
    titleBar: reactive({
      title: route.title ?? '',
      buttons: (route.buttons ?? []).map((button) => ({ ...button })),
      search: route.search && { ...route.search },
      hideBackButton: route.hideBackButton ?? false,
    }),
    events: new EventBus<PageEvents>(),
    backHandlers: new Set(),
    channel: own,
    openerChannel: opener,
    overlays: shallowRef(),
    scroller: shallowRef(),
    state: shallowReactive({
      refreshing: false,
      pullDownRefresh: route.pullDownRefresh ?? false,
      typedInto: false,
      leaving: false,
    }),
  }
}
