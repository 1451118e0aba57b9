import { t, type TextKey } from '@/locales'
import type { GroupTab } from '@/stores/workbench'

/** The tabs that every organization has. */
export const recentlyTab: GroupTab = { key: 'recently', id: 'recently' }
export const allTab: GroupTab = { key: 'app', id: 'app' }

const titles: Record<string, TextKey> = { recently: 'e.app.recentlyOpened', app: 'e.app.allApp' }

/** A group or an organization as an entry of a tab strip. */
export function toTab<T extends { id: string }>(item: T): T & GroupTab {
  return { ...item, key: item.id }
}

export function tabName(tab: GroupTab & { name?: string }): string {
  const title = titles[tab.key]
  return tab.name ?? (title ? t(title) : '')
}
