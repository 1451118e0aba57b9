/*
 * Holds the list of screens that a walk through the app looks at, with the taps and entries that
 * lead to drawers and later screens. A place is plain data until walk() takes it: it opens the
 * path, runs the steps in order and looks after each one. A step that is a string goes through
 * nameIn() and is clicked as a button, while a step that is a function gets the page and a way to
 * read the last one-time code. The helpers above the list build addresses and such functions, so
 * nothing touches a page while the list is made.
 */
import type { Locator, Page } from 'playwright-core'
import { emailOf, type PersonId } from '../../server/demo/people.ts'
import { solveCaptcha, top } from '../support.ts'

/** A name or a text key of what is tapped, or what else is done there. */
type Step = string | ((page: Page, lastCode: () => string) => Promise<unknown>)

/**
 * A phone takes the places whose visitor equals its owner. A place stays unvisited, without a
 * fault being told, if no phone for its visitor is handed to walk().
 */
export type Visitor = PersonId | 'nobody'

/**
 * Several places may share a path to reach different drawers: walk() leaves out the look at the
 * first screen once that path was looked at, but still runs the steps. The position in the list
 * becomes the number in front of fault and picture names, so a place put in the middle renumbers
 * those after it.
 */
export interface Place {
  /**
   * Is put behind /m/pages/ as it stands, query included, so it starts without a slash. The
   * address is resolved against the one the phone is on, which must therefore be in the app
   * already.
   */
  path: string
  /** It is looked at after each of them, too. */
  steps?: Step[]
  /** Who comes by, if not Grace. */
  as?: Visitor
}

/**
 * View ids are made from the worksheet's id: table('leave', 'requests', 2) asks for
 * viewId=requests-view-2.
 */
const table = (appId: string, worksheetId: string, view = 1) =>
  `worksheets/worksheet-table/index?appId=${appId}&worksheetId=${worksheetId}&viewId=${worksheetId}-view-${view}`
/**
 * Given a string, replace() changes the first match alone, here the end of the path, and keeps the
 * query. No view is passed on, so it is view 1.
 */
const grid = (appId: string, worksheetId: string) => table(appId, worksheetId).replace('/index', '/table')
const settings = (appId: string, worksheetId: string) =>
  table(appId, worksheetId).replace('/index', '/settings')
/**
 * Record ids follow the worksheet, too: number 5 of customers is recordId=customers-5.
 */
const record = (appId: string, worksheetId: string, number: number) =>
  `worksheets/worksheet-form/index?appId=${appId}&worksheetId=${worksheetId}&recordId=${worksheetId}-${number}`
const create = (appId: string, worksheetId: string) =>
  `worksheets/worksheet-form/create?appId=${appId}&worksheetId=${worksheetId}`

/**
 * Makes a step that searches when it runs, not when the list is built. Playwright refuses to click
 * if a locator matches several elements, which first() prevents.
 */
const tap = (find: (page: Locator) => Locator) => (page: Page) => find(top(page)).first().click()
/**
 * A string matches every button whose name contains it, in whatever case, and the first one is
 * tapped. A pattern can be stricter: /.+ Contract 2024.pdf/ needs something in front of the file
 * name.
 */
const button = (name: string | RegExp) => tap((page) => page.getByRole('button', { name }))
/**
 * Counts from 0, so tab(1) is the second one.
 */
const tab = (index: number) => tap((page) => page.getByRole('tab').nth(index))
const first = (selector: string) => tap((page) => page.locator(selector))
const field = (id: string) => first(`[data-field="${id}"] button`)
/**
 * Searches the whole page instead of top(page), so a dialog that lies outside of it is found as
 * well. The index counts from 0.
 */
const choice = (index: number) => (page: Page) =>
  page.getByRole('dialog').getByRole('button').nth(index).click()
const cell = (index: number) => tap((page) => page.locator('.vq-cell').nth(index))
const fill = (text: string) => (page: Page) => top(page).getByRole('textbox').first().fill(text)
/**
 * The text must be one that finds "Orders", as the step waits for that word whatever was typed.
 */
const search = (text: string) => async (page: Page) => {
  await top(page).getByRole('searchbox').fill(text)
  // Without this wait the look could come before the results do. waitFor() accepts a single match,
  // so two elements with this text would make the step fail.
  await top(page).getByText('Orders').waitFor()
}

async function askForCode(page: Page) {
  // Listening starts before the captcha is solved, or a quick answer could be missed. The step
  // ends with that answer, so that enterCode() doesn't read a code that was sent earlier.
  const sent = page.waitForResponse('**/otp/apply')
  await solveCaptcha(page)
  await sent
}

/**
 * The code is read when the step runs, as there is none yet while the list is built. Without
 * first(), the screen must have a single textbox.
 */
const enterCode = (page: Page, lastCode: () => string) => top(page).getByRole('textbox').fill(lastCode())
/**
 * The order matters: the code can be entered only after it was asked for. Spread behind two other
 * steps, these three become the looks 3, 4 and 5 of their place.
 */
const confirm: Step[] = ['button.nextStep', askForCode, enterCode]

/** Every page of the app, with its drawers. */
export const places: Place[] = [
  { path: 'auth/login/password/index', as: 'nobody' },
  { path: 'auth/login/phone/index', as: 'nobody' },
  { path: 'auth/register/index', as: 'nobody' },
  { path: 'auth/mobile-prefix-list/index', as: 'nobody' },
  { path: 'settings/system/site-setting', as: 'nobody' },
  { path: 'settings/about/service-agreement', as: 'nobody' },
  { path: 'settings/about/privacy-policy', as: 'nobody' },
  { path: 'use-agreement/index?page=service-agreement', as: 'nobody' },
  { path: 'download/index', as: 'nobody' },
  { path: 'share/public/view/index?shareId=open-products', as: 'nobody' },
  { path: 'share/public/view/index?shareId=locked-customers', as: 'nobody' },
  { path: 'share/public/record/index?shareId=shared-request', as: 'nobody' },
  { path: 'share/form/index?shareId=a0d7f3e9c1b5280d6e4f1c9a7b3e5d20', as: 'nobody' },
  { path: 'share/form/index?shareId=closed', as: 'nobody' },

  { path: 'organization/invited/index', as: 'ivy' },
  { path: 'auth/set-name/index', as: 'noah' },
  { path: 'organization/list/index' },
  { path: 'organization/create/index', steps: ['team.create', first('.vq-choice-row')] },

  { path: 'workbench/home/index', steps: ['common.addTo', 'e.app.createBlankApp'] },
  { path: 'workbench/home/index', steps: [tab(1)] },
  { path: 'workbench/home/index', steps: ['uniApp.allGroup', 'common.setting', 'Sales'] },
  { path: 'workbench/home/index', steps: ['Harbour Trading'] },
  { path: 'workbench/search/index', steps: [search('e')] },

  { path: 'settings/home/index' },
  { path: 'settings/personal/index', steps: [cell(0)] },
  { path: 'settings/personal/index', steps: [cell(1)] },
  { path: 'settings/general/index', steps: [cell(0), choice(0)] },
  { path: 'settings/general/index', steps: [cell(1), choice(0)] },
  { path: 'settings/general/index', steps: [cell(2), choice(0)] },
  { path: 'settings/system/index', steps: ['e.auth.logout'] },
  { path: 'settings/about/index' },
  { path: 'settings/language/index' },
  {
    path: 'settings/team-management/index',
    steps: [tap((page) => page.locator('.title-bar button').last())],
  },
  { path: 'settings/team-management/info?teamId=harbour' },
  { path: 'settings/team-management/more-settings?teamId=harbour' },
  { path: 'teams/contacts', steps: ['common.addTo'] },
  { path: 'teams/contacts', steps: [tab(1)] },
  { path: 'teams/invite' },
  { path: 'teams/add-department' },

  { path: 'message/home/index', steps: [tab(1)] },
  { path: 'approval-processes/index?type=todo', steps: [first('.filter')] },
  { path: 'approval-processes/index?type=handling' },
  { path: 'search/index' },

  { path: 'worksheets/index?appId=orders', steps: ['common.more', 'e.worksheet.applicationSettings'] },
  { path: 'worksheets/index?appId=orders', steps: ['button.create', 'e.worksheet.createWorksheets'] },
  { path: 'worksheets/index?appId=news' },
  { path: table('orders', 'orders'), steps: ['uniApp.tabWorksheet'] },
  { path: table('orders', 'orders'), steps: ['button.filter'] },
  { path: table('leave', 'requests', 2), steps: ['e.worksheet.recordList'] },
  { path: table('leave', 'requests', 2), steps: [first('[aria-expanded]'), first('.modes :nth-child(2)')] },
  { path: settings('orders', 'customers'), steps: [cell(0)] },
  { path: settings('orders', 'customers'), steps: [first('.add')] },
  { path: grid('orders', 'customers') },
  { path: 'worksheets/worksheet-chart/index?worksheetId=orders' },
  { path: 'worksheets/worksheet-table/custom-pages?appId=invoices&worksheetId=sales-overview&type=PAGE' },
  { path: record('orders', 'customers', 5), steps: ['common.more', 'common.print', 'button.sure'] },
  { path: record('orders', 'customers', 5), steps: [tab(1)] },
  { path: record('orders', 'customers', 5), steps: ['common.more', 'e.applicationPermission.viewLogs'] },
  { path: record('orders', 'customers', 5), steps: ['common.more', 'button.share'] },
  { path: record('orders', 'customers', 5), steps: [field('customers-area')] },
  { path: record('orders', 'customers', 5), steps: [field('customers-place')] },
  { path: record('shipping', 'inquiries', 1), steps: ['common.more', 'Add as customer'] },
  { path: record('shipping', 'inquiries', 1), steps: [button('Start over')] },
  { path: create('orders', 'orders'), steps: [field('orders-customer')] },
  { path: create('orders', 'orders'), steps: [field('orders-status')] },
  { path: create('orders', 'orders'), steps: [field('orders-dueDate')] },
  { path: create('orders', 'orders'), steps: [field('orders-seller')] },
  { path: create('leave', 'staff') },
  { path: 'worksheets/video-preview?videoSrc=/none.mp4' },
  { path: 'share/view/index?appId=shipping&worksheetId=inquiries&viewId=inquiries-view-2' },
  { path: record('shipping', 'inquiries', 1).replace('worksheets/worksheet-form', 'share/record') },

  { path: 'worksheets/worksheet-share/form' },
  {
    path: 'scan-code/redirect?recordId=inquiries-1&componentId=inquiries-code&worksheetId=inquiries',
    as: 'nobody',
  },

  // Pages that have no address of their own.
  {
    path: 'auth/login/password/index',
    as: 'nobody',
    steps: ['button.reset', fill(emailOf('chikeung')), ...confirm],
  },
  {
    path: 'auth/register/index',
    as: 'nobody',
    steps: [tap((page) => page.getByRole('checkbox')), fill('somebody@new.example'), ...confirm],
  },
  { path: 'settings/general/index', as: 'oscar', steps: [cell(3), 'button.sure'] },
  { path: 'approval-processes/index?type=todo', steps: [first('.approval-row'), 'button.pass'] },
  { path: record('orders', 'orders', 60), steps: [first('[data-field="orders-lines"] .add')] },
  { path: record('leave', 'staff', 5), steps: [first('[data-field="staff-code"] button')] },
  { path: record('leave', 'staff', 5), steps: [first('[data-field="staff-about"] button')] },
  { path: record('leave', 'staff', 5), steps: [button('Contract 2024.pdf')] },
  // Its first action is to download it.
  { path: record('leave', 'staff', 5), steps: [button(/.+ Contract 2024.pdf/)] },
]

/**
 * Tells for whom a walk needs phones, each once and in the order of the list. The fallback to
 * grace is repeated in walk.ts, and both must name the same person.
 */
export const visitors = [...new Set(places.map((place) => place.as ?? 'grace'))]
