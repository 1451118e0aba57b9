/*
 * Adds a small application to the demo in which people, roles, links, shares, forms and processes
 * differ just enough to tell their rights apart. The constants describe worksheets, roles and one
 * approval step; seedWorkshop writes them into the platform on top of seedDemo. Records, fields,
 * views and shares have fixed ids, which the tests use in their paths. A changed name, number or
 * order here therefore also changes what those tests expect.
 */
import { rowIdOf, seedWorksheet, type DemoWorksheet } from './demo/applications/worksheet.ts'
import { seedDemo } from './demo/seed.ts'
import type { Platform } from './platform.ts'
import type { Step } from './processes/definition.ts'
import { startRun } from './processes/engine.ts'
import { addShare } from './shares/store.ts'
import type { RoleRights } from './worksheets/rights.ts'

/** By the one person who has the role. Grace and Budi run the application, and everybody else may do everything. */
const roles: Record<string, RoleRights> = {
  xiaoming: {
    jobs: { create: false, fields: { 'jobs-price': { read: false }, 'jobs-name': { edit: false } } },
    items: { create: false, delete: 'NONE', fields: { 'items-cost': { read: false } } },
    clients: { create: false, edit: 'NONE', fields: { 'clients-name': { read: false } } },
    parts: null,
  },
  oscar: { '*': { create: false, edit: 'NONE', delete: 'NONE' } },
  priya: { jobs: null, clients: null, parts: null },
}

/**
 * The shared part of the links to a single record. The literal types are kept by "as const", since
 * a plain string wouldn't do for a field type.
 */
const link = {
  type: 'REFERENCE_RECORD',
  referenceRecordType: 'SINGLE',
  extra: { present: 'DROPDOWN' },
} as const
/**
 * Two fields of a job use this, each with its own referenceShowComponentIds, so that a test can
 * see what both together reveal of a client.
 */
const toClients = { ...link, referenceWorksheetId: 'clients' }

/**
 * Field ids join the worksheet's id and the key, so name in jobs is "jobs-name"; the views of jobs
 * are "jobs-view-1" and "jobs-view-2". Job 1 has Item 1 and Job 2 has Item 2, while both jobs lead
 * to Ada and both items to Wheel. No link shows the debts of a client or the supplier of a part:
 * where these turn up, somebody sees more than the link itself brings.
 */
const worksheets: DemoWorksheet[] = [
  {
    id: 'jobs',
    name: 'Jobs',
    icon: 'biji',
    section: 'workshop-main',
    views: [{ name: 'All jobs' }, { name: 'For clients' }],
    fields: {
      name: { type: 'TEXT', name: 'Job', titleFlag: true },
      price: { type: 'DIGIT', name: 'Price' },
      label: { type: 'DATA_BARCODE', name: 'Price label', referenceComponentId: 'jobs-price' },
      clerk: { type: 'MEMBER', name: 'Clerk' },
      client: { ...toClients, name: 'Client', referenceShowComponentIds: ['clients-phone'] },
      payer: { ...toClients, name: 'Payer', referenceShowComponentIds: ['clients-city', 'clients-agent'] },
      items: {
        type: 'SUBFORM',
        name: 'Items',
        referenceWorksheetId: 'items',
        referenceShowComponentIds: ['items-name', 'items-cost', 'items-helper', 'items-part'],
      },
    },
    records: [1, 2].map((job) => ({
      name: `Job ${job}`,
      price: 100,
      clerk: ['grace'],
      client: [rowIdOf('clients', 1)],
      payer: [rowIdOf('clients', 1)],
      items: [rowIdOf('items', job)],
    })),
  },
  {
    id: 'items',
    name: 'Items',
    icon: 'hezi',
    fields: {
      name: { type: 'TEXT', name: 'Item', titleFlag: true, unique: true },
      cost: { type: 'DIGIT', name: 'Cost' },
      helper: { type: 'MEMBER', name: 'Helper', required: true },
      part: {
        ...link,
        name: 'Part',
        referenceWorksheetId: 'parts',
        referenceShowComponentIds: ['parts-stock'],
      },
    },
    records: [1, 2].map((item) => ({
      name: `Item ${item}`,
      cost: 10,
      helper: ['budi'],
      part: [rowIdOf('parts', 1)],
    })),
  },
  {
    id: 'clients',
    name: 'Clients',
    icon: 'tongxunlu',
    section: 'workshop-main',
    fields: {
      name: { type: 'TEXT', name: 'Client', titleFlag: true },
      phone: { type: 'TEXT', name: 'Phone' },
      city: { type: 'TEXT', name: 'City' },
      agent: { type: 'MEMBER', name: 'Agent' },
      debts: { type: 'DIGIT', name: 'Debts' },
    },
    records: [{ name: 'Ada', phone: '1', city: 'Jakarta', agent: ['grace'], debts: 5 }],
  },
  {
    id: 'parts',
    name: 'Parts',
    icon: 'hezi',
    section: 'workshop-main',
    fields: {
      name: { type: 'TEXT', name: 'Part', titleFlag: true },
      stock: { type: 'DIGIT', name: 'Stock' },
      supplier: { type: 'TEXT', name: 'Supplier' },
    },
    records: [{ name: 'Wheel', stock: 7, supplier: 'Peak' }],
  },
]

/** What a step lets people do who see nothing of the application by themselves. */
const step: Step = {
  id: 'check',
  name: 'Check',
  type: 'APPROVAL',
  members: ['priya'],
  fields: {
    'jobs-name': 'EDITABLE',
    'jobs-price': 'HIDDEN',
    'jobs-client': 'EDITABLE',
    'jobs-items': 'EDITABLE',
  },
}

/**
 * The demo with an application that has one of everything that rights are about: jobs with items in a sub-form, both linked
 * to records of other worksheets, and every way to come to them.
 */
export function seedWorkshop(platform: Platform): void {
  // This comes first because the team and the people named below aren't created here.
  seedDemo(platform)
  const { db } = platform
  const [applicationId, lastModifiedAt] = ['workshop', platform.now().toISOString()]
  const look = { icon: 'iconfont if-box', iconColor: '#0F72BF', description: '' }
  const people = { ownerBy: 'grace', lastModifiedBy: 'grace', lastModifiedAt }
  db.insert('applications', { id: applicationId, teamId: 'harbour', name: 'Workshop', ...look, ...people })
  db.insert('sections', { id: 'workshop-main', applicationId, name: '', defaultFlag: true, position: 0 })
  // Jobs are seeded before the items and clients that they link to. That works because the ids
  // from rowIdOf are known beforehand, without a database.
  worksheets.forEach((worksheet, place) => seedWorksheet(platform, applicationId, place, worksheet))
  // The user's id serves as the id and name of the role too, so each role has exactly one member.
  for (const [userId, rights] of Object.entries(roles)) {
    db.insert('roles', { id: userId, applicationId, name: userId, rights: JSON.stringify(rights) })
    db.insert('roleMembers', { roleId: userId, userId })
  }
  db.insert('collaborations', { applicationId, userId: 'oscar' })

  const place = { worksheetId: 'jobs', viewId: 'jobs-view-1', sharedBy: 'grace', enableFlag: true }
  // A share of a whole view names no record. The constant is spread into the two shares of views
  // below.
  const view = { ...place, type: 'VIEW', recordId: '' } as const
  // Shares the one record jobs-1, without a password and in the name of grace.
  addShare(db, { ...place, id: 'open', type: 'RECORD', recordId: 'jobs-1' })
  // The tests get past the password by sending the alias in the link.
  addShare(db, { ...view, id: 'locked', password: 'Pier7', alias: 'letMeIn' })
  // The later properties replace those of the view: this link shows the second view and counts as
  // shared by xiaoming, so it has the limits of that role.
  addShare(db, { ...view, id: 'narrow', viewId: 'jobs-view-2', sharedBy: 'xiaoming' })
  const forms = { form: ['jobs', 'A job for us'], visit: ['visits', 'We were there'] }
  for (const [shareId, [worksheetId = '', title]] of Object.entries(forms)) {
    const settings = JSON.stringify({ title, submitType: 'UNLIMITED' })
    // A form has two ids that differ: "form-1" is the form itself and "form" is its share.
    // Requests use one or the other, depending on the route.
    db.insert('publicForms', { id: `${shareId}-1`, shareId, worksheetId, releasedBy: 'grace', settings })
  }

  // Both runs wait for priya, the one member of the step, who also started the second one. The
  // order matters: the tests expect the task for jobs-2 ahead of the one for jobs-1 in her list.
  for (const [recordId, applicantId] of Object.entries({ 'jobs-1': 'xiaoming', 'jobs-2': 'priya' })) {
    const about = { organizationId: 'harbour', applicationId, recordId, applicantId, detail: '' }
    const triggerType = 'WORK_SHEET_CREATE'
    // Each record gets a process of its own, with the record's id as its id, though both have the
    // same step.
    startRun(
      platform,
      { id: recordId, worksheetId: 'jobs', name: 'New job', triggerType, steps: [step] },
      about,
    )
  }
}
