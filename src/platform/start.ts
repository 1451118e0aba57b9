import { registerTabBar } from './chrome/tabBar'
import type { Route, TabBarItem } from './pages/route'
import { registerRoutes } from './pages/stack'
import { registerViews, type ViewLoader } from './pages/views'

export interface AppPages {
  routes: readonly Route[]
  /** Where the way back ends when no page is left below. */
  home: () => string
  tabs: readonly TabBarItem[]
  /** The files that draw the pages, by their path. */
  views: Record<string, ViewLoader>
}

/** Tells the phone which pages the app has. */
export function registerPages({ routes, home, tabs, views }: AppPages) {
  registerRoutes(routes, home)
  registerTabBar(tabs)
  registerViews(views)
}
