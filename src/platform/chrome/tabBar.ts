/*
 * Keeps the tab bar's state in one reactive object, which registering fills and `tabBar` changes
 * in place.
 */
import { reactive } from 'vue'
import type { TabBarItem } from '../pages/route'

export const tabBarState = reactive({
  items: [] as (TabBarItem & { badge: string; hidden: boolean })[],
  shown: true,
})

export function registerTabBar(items: readonly TabBarItem[]) {
  tabBarState.items = items.map((item) => ({ ...item, badge: '', hidden: false }))
}

export const tabBar = {
  show: () => void (tabBarState.shown = true),
  hide: () => void (tabBarState.shown = false),
  /** An empty text takes the badge away. */
  setBadge: (index: number, text: string) => void (tabBarState.items[index]!.badge = text),
  // A hidden item keeps its position, so the others' indexes don't shift. An index without an item
  // throws.
  setItemVisible: (index: number, visible: boolean) => void (tabBarState.items[index]!.hidden = !visible),
}
