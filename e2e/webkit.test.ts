/*
 * Takes one long journey through the app in WebKit: signing in, creating a task with a file,
 * looking at a calendar day and a chart, and changing users. The phone is driven by names and
 * words on the screen, and its steps retry until these appear. Without a WebKit path no phone is
 * started and the journey is skipped.
 */
import { afterAll, beforeAll, inject, test } from 'vitest'
import { emailOf, password, type PersonId } from '../server/demo/people.ts'
import { readNow } from '../src/core/time/index.ts'
import { useApp } from './support.ts'
import { openWebKit, type WebKitPhone } from './webkit/phone.ts'

const app = useApp()
const webKit = inject('webKitPath')
let phone: WebKitPhone

beforeAll(async () => {
  if (webKit) phone = await openWebKit(webKit)
})

afterAll(() => phone?.close())

const open = (path: string) => phone.goto(`${app.address}/m/pages/${path}`)

async function signIn(person: PersonId) {
  await phone.type('Please Fill In Email or Phone', emailOf(person))
  await phone.type('Please enter your password', password)
  await phone.tap('I have read and agree to')
  await phone.tap('Login')
}

test.skipIf(!webKit)('the main road holds in the engine of every iPhone', async () => {
  await open('auth/login/password/index')
  await signIn('grace')
  await phone.tap('Harbour Trading')
  await phone.see('My Backlog')

  await open('worksheets/worksheet-form/create?appId=projects&worksheetId=tasks')
  await phone.type('Task', 'Paint the shop')
  await phone.tap('Start')
  await phone.tap('Sure')
  await phone.tap('Labels')
  await phone.tap('Urgent')
  await phone.tap('Sure')
  // Has to come after the form is opened and before the upload is tapped, since it listens for
  // that click in the current document only.
  await phone.offerFile('colours.txt')
  await phone.tap('Upload Attachment')
  await phone.see('colours.txt')
  // The form is the first page, and the browser would leave the app with it.
  await phone.back()
  await phone.see('has not been saved yet')
  // Cancel stays in the form with everything filled in, so the following Sure can save the task.
  await phone.tap('Cancel')
  await phone.tap('Sure')
  await phone.see('Paint the shop')

  await open('worksheets/worksheet-table/index?appId=projects&worksheetId=tasks&viewId=tasks-view-2')
  // Today is read in the phone's time zone: at 20:00 UTC it is already tomorrow in Hong Kong.
  await phone.tap(readNow({ now: () => new Date(), timeZone: 'Asia/Hong_Kong' }).format('YYYY-MM-DD'))
  await phone.see('Paint the shop')
  await open('worksheets/worksheet-chart/index?worksheetId=orders')
  await phone.see('Grace Chan')

  // The browser keeps pages that were left, and would wake them up as they were.
  await open('workbench/home/index')
  await phone.see('Starred applications')
  await open('settings/system/index')
  await phone.tap('Log Out')
  await phone.tap('Sure')
  await signIn('oscar')
  await phone.see('Nothing to do')
  await phone.back()
  await phone.see('Log Out')
  await phone.back()
  await phone.see('Nothing to do')
})
