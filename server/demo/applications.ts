/*
 * Holds the applications of the demo as plain data: a hand-written list, and longer ones made by
 * numbered from a counter. Icons and colours are stored as indexes into the two lists at the top.
 * Those lists must stay above the generated applications, since numbered reads their lengths while
 * the module loads.
 */
import type { PersonId } from './people.ts'

export const icons = [
  'box',
  'custom-made',
  'home',
  'bell',
  'badge',
  'finance',
  'task',
  'location',
  'trumpet',
  'menu',
].map((name) => `iconfont if-${name}`)

export const colours = [
  '#01A4F5',
  '#6FD102',
  '#04B378',
  '#00C0F5',
  '#4987F2',
  '#0F72BF',
  '#7378FF',
  '#BF20EB',
  '#FA5759',
  '#FFA238',
]

export interface DemoApplication {
  id: string
  name: string
  icon: number
  colour: number
  group?: string
  description?: string
}

/** Harbour Trading's own: one name in each language, short and long ones. */
export const harbourGroups = { sales: 'Sales', warehouse: '仓库与物流', people: 'People & office' }

/**
 * Each of the ten icons and ten colours occurs once here. The indexes are written by hand, so they
 * must stay within 0 to 9.
 */
export const harbourApplications: DemoApplication[] = [
  {
    id: 'orders',
    name: 'Orders',
    icon: 1,
    colour: 5,
    group: 'sales',
    description:
      '<p>Customers, quotes and orders in one place.</p><p>Ask <b>Grace</b> when something is missing.</p>',
  },
  { id: 'customers', name: 'Customers', icon: 4, colour: 6, group: 'sales' },
  { id: 'stock', name: '库存管理', icon: 0, colour: 2, group: 'warehouse' },
  { id: 'shipping', name: 'Pengiriman', icon: 7, colour: 9, group: 'warehouse' },
  { id: 'customs', name: '報關文件', icon: 9, colour: 0, group: 'warehouse' },
  { id: 'invoices', name: 'Invoices & payments', icon: 5, colour: 8, group: 'sales' },
  { id: 'leave', name: 'Leave requests', icon: 3, colour: 7, group: 'people' },
  { id: 'meetings', name: 'Meeting rooms', icon: 2, colour: 3, group: 'people' },
  { id: 'projects', name: 'Projects', icon: 6, colour: 4 },
  { id: 'news', name: '公司公告', icon: 8, colour: 1 },
]

/** What an external collaborator was let into. */
export const collaborations: { user: PersonId; applications: string[] } = {
  user: 'oscar',
  applications: ['shipping', 'projects'],
}

/**
 * Six routes times ten tasks make the sixty; the positions in both lists go into the ids, so
 * reordering them gives an id to another name.
 */
const routes = ['葵涌', '觀塘', '屯門', '沙田', '元朗', '大埔']
const tasks = ['車隊', '派送', '倉位', '冷鏈', '退貨', '保險', '加班', '油費', '司機', '投訴']

/** Every combination: sixty applications. */
export const logisticsApplications = routes.flatMap((route, row) =>
  tasks.map((task, column) => numbered(`logistics-${row}-${column}`, `${route}${task}`, row + column)),
)

export const bakeryApplications = [numbered('bakery-orders', 'Cake orders', 9)]

/** More than two pages of search results. */
export const archiveApplications = Array.from({ length: 250 }, (_, index) =>
  numbered(`archive-${index + 1}`, `Ledger ${1775 + index}`, index),
)

/**
 * The remainders keep both indexes within their lists. Number 14 gives icon 4 and colour 2, as 42
 * leaves 2 after division by 10. Steps of three pass through all ten colours before one returns.
 */
function numbered(id: string, name: string, number: number): DemoApplication {
  return { id, name, icon: number % icons.length, colour: (number * 3) % colours.length }
}
