/*
 * Gives callers lists they can map and texts they can show without checking for gaps. Each filler
 * mends one item, and the wrappers above them lift it to a reply that holds one item, a list or a
 * page. Fillers copy the item rather than change it, and `??` replaces only null and undefined, so
 * an empty text or false from the server stays.
 */
import type { Application, ApplicationGroup } from './types/applications'
import type { ApiReply, PageResult } from './types/replies'
import type { Department, Member, Organization } from './types/organizations'
import type { Section, Worksheet, WorksheetRecord } from './types/worksheets'

/** The server may leave out what is empty, or send null for it. Here an answer gets what callers count on. */
export function filled<Item>(fill: (item: Item) => Item) {
  // Without data the filler starts from {}: a worksheet's reply then holds { components: [],
  // views: [] }.
  return (reply: ApiReply<Item>): ApiReply<Item> => ({ ...reply, data: fill(reply.data ?? ({} as Item)) })
}

/** Fills each item of a list. */
export const allFilled =
  <Item>(fill: (item: Item) => Item) =>
  (reply: ApiReply<Item[]>): ApiReply<Item[]> => ({ ...reply, data: reply.data.map(fill) })

/** Fills each item of a page. */
export const pageFilled = <Item>(fill: (item: Item) => Item) =>
  filled(({ records, total }: PageResult<Item>) => ({ total, records: records.map(fill) }))

export const fillWorksheet = (worksheet: Worksheet): Worksheet => ({
  ...worksheet,
  components: worksheet.components ?? [],
  views: (worksheet.views ?? []).map((view) => ({ ...view, components: view.components ?? [] })),
})

export const fillSection = (section: Section): Section => ({
  ...section,
  worksheets: section.worksheets ?? [],
})

export const fillRecord = (record: WorksheetRecord): WorksheetRecord => ({
  ...record,
  fields: record.fields ?? {},
})

/**
 * One object shared by all applications that come without a permission, so it must not be written
 * to.
 */
const nothing = { ownerFlag: false, adminFlag: false, systemFlag: false, roleType: '' }

export const fillApplication = (app: Application): Application => ({
  ...app,
  name: app.name ?? '',
  description: app.description ?? '',
  icon: app.icon ?? '',
  iconColor: app.iconColor ?? '#377BFF',
  applicationPermission: app.applicationPermission ?? nothing,
})

export const fillGroup = (group: ApplicationGroup): ApplicationGroup => ({
  ...group,
  name: group.name ?? '',
  applications: group.applications ?? [],
  applicationIds: group.applicationIds ?? [],
})

/**
 * The privilege is built anew from these two keys. Any other key in it is dropped, and the type
 * may stay undefined.
 */
export const fillOrganization = (team: Organization): Organization => ({
  ...team,
  location: team.location ?? '',
  privilege: { type: team.privilege?.type, operationCodes: team.privilege?.operationCodes ?? [] },
})

export const fillMember = <Person extends Member>(person: Person): Person => ({
  ...person,
  nickname: person.nickname ?? '',
  departments: person.departments ?? [],
})

/**
 * Calls itself for each level, so even the lowest department ends with an empty list of children.
 */
export const fillDepartment = (department: Department): Department => ({
  ...department,
  children: (department.children ?? []).map(fillDepartment),
})
