/*
 * Fills the demo database: it builds the worksheets in memory from one common day, completes the
 * links between them, and then writes files, sections, worksheets and roles. The linking has to be
 * finished before the writing starts, because `seedWorksheet` turns the records into rows as they
 * are at that moment.
 */
import { readClock } from '../../../src/core/time/index.ts'
import type { Platform } from '../../platform.ts'
import { customers } from './customers.ts'
import { deliveries } from './deliveries.ts'
import { seedFiles } from './files.ts'
import { inquiriesWithParcels } from './inquiries.ts'
import { inspections } from './inspections.ts'
import { leaveRequests } from './leave.ts'
import { bookings, teamDates } from './meetings.ts'
import { movements } from './movements.ts'
import { ordersWithLines } from './orders.ts'
import { oldPrices, products } from './products.ts'
import { projectTasks } from './projects.ts'
import { purchases } from './purchases.ts'
import { roles } from './roles.ts'
import { staffWithEquipment } from './staff.ts'
import { stockCounts } from './stockCounts.ts'
import { visits } from './visits.ts'
import { linkBack, seedWorksheet } from './worksheet.ts'

/**
 * A worksheet joins a section by naming its id, as `stockCounts` does with `orders-warehouse`.
 */
const sections = [
  { id: 'orders-warehouse', applicationId: 'orders', name: 'Warehouse 仓库', position: 1, hideFlag: false },
  { id: 'orders-archive', applicationId: 'orders', name: 'Archive', position: 2, hideFlag: true },
]

/** Where the demo company works. */
const home = { timeZone: 'Asia/Hong_Kong' }

/** What the applications of Harbour Trading hold. The others stay empty, as new ones are. */
export function seedWorksheets(platform: Platform): void {
  const { db, now } = platform
  // Midnight in the company's time zone, so that day offsets and hours in the builders count from
  // the local date.
  const today = readClock(now(), home).startOf('day')
  const [orders, orderLines] = ordersWithLines(today)
  const [staff, equipment] = staffWithEquipment(today)
  const visited = visits(today)
  const buyers = customers(today)
  // This changes the records of `buyers` in place: each customer gets the row ids of the orders
  // that name it, or an empty list.
  linkBack(buyers, 'orders', orders, 'customer')
  linkBack(buyers, 'visits', visited, 'customer')
  // Needs the `orders` lists from `linkBack` above. A customer without orders has an empty list
  // and so counts 0.
  for (const buyer of buyers.records) buyer.orderCount = (buyer.orders as string[]).length
  // The keys are application ids, and the place in a list becomes the worksheet's position:
  // `orders` gets 0, `buyers` 1.
  const contents = {
    orders: [
      orders,
      buyers,
      visited,
      products(today),
      oldPrices,
      orderLines,
      stockCounts(today),
      deliveries(today),
    ],
    stock: [movements(today)],
    projects: [projectTasks(today), inspections(today)],
    leave: [leaveRequests(today), staff, equipment],
    meetings: [bookings(today), teamDates(today)],
    invoices: [purchases(today)],
    shipping: inquiriesWithParcels(today),
  }

  seedFiles(platform)
  for (const section of sections) db.insert('sections', section)
  for (const [applicationId, worksheets] of Object.entries(contents)) {
    worksheets.forEach((worksheet, index) => seedWorksheet(platform, applicationId, index, worksheet))
  }
  // Members and rights are taken out, so that `role` holds just the plain columns.
  for (const { members, rights, ...role } of roles) {
    db.insert('roles', { ...role, rights: JSON.stringify(rights) })
    for (const userId of members) db.insert('roleMembers', { roleId: role.id, userId })
  }
}
