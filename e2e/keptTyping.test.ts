/*
 * Checks in a real browser that what somebody typed into a form outlives reloads, expired sessions
 * and pages that fail to load, and that it comes back to its own user and page alone. A test
 * enters as a demo user, fills in a field, interrupts the page with a reload, a navigation or an
 * ended session, and then reads the field again. Ended sessions lead through the sign-in form,
 * which the tests share as one helper. Locators are looked up anew at each use, so one made before
 * a reload also serves after it.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { emailOf, password } from '../server/demo/people.ts'
import { button, solveCaptcha, top, useApp } from './support.ts'

const app = useApp()
const page = '/m/pages'
const customers = `${page}/worksheets/worksheet-table/index?appId=orders&worksheetId=customers`
const newCustomer = `${page}/worksheets/worksheet-form/create?appId=orders&worksheetId=customers`
/**
 * Ends in the middle of a record's id: a test appends the number, so `${inquiry}3` opens
 * inquiries-3.
 */
const inquiry = `${page}/worksheets/worksheet-form/index?appId=shipping&worksheetId=inquiries&recordId=inquiries-`
const newVisit = `${page}/worksheets/worksheet-form/create?appId=orders&worksheetId=visits`

test('what was typed is lost only when the user agrees: by a reload, or by a page that needs a newer app', async () => {
  const phone = await app.enter('grace', { path: newVisit })
  const purpose = phone.getByLabel('Purpose', { exact: true })
  await purpose.fill('Autumn round')

  // Listening has to begin before the reload, or the dialog could come and go unnoticed.
  const asked = phone.waitForEvent('dialog')
  // The timeout lets evaluate return before the page starts to unload. Called directly, the reload
  // could leave evaluate waiting for a page that the dialog holds up.
  await phone.evaluate(() => void setTimeout(() => location.reload()))
  const question = await asked
  expect(question.type()).toBe('beforeunload')
  // Dismissing this dialog cancels the reload, so the text is read from the same document.
  await question.dismiss()
  expect(await purpose.inputValue()).toBe('Autumn round')

  // The route stays in place, so Retry can't succeed by fetching the script once more. It has to
  // reload the app, and that would cost the typed text, hence the question that follows.
  await phone.route(/assets\/rich-text-editor[^/]*\.js/, (route) => route.fulfill({ status: 404 }))
  await top(phone)
    .getByRole('button', { name: /^What was agreed/ })
    .click()
  await button(phone, 'Retry').click()
  await phone.getByRole('alertdialog').getByText('not been saved yet').waitFor()
  await button(phone, 'Cancel').click()
  await phone.goBack()
  await purpose.waitFor()
  expect(await purpose.inputValue()).toBe('Autumn round')
})

test('what was typed is there when the phone has dropped the window, even in the middle of a save', async () => {
  const phone = await app.enter('grace', { path: newCustomer, atHome: true })
  // Once a page has a dialog listener, each dialog must be answered or the page hangs. Accepting
  // lets the later reloads pass the beforeunload question.
  phone.on('dialog', (question) => question.accept())
  const name = top(phone).getByLabel('Customer', { exact: true })
  const contact = top(phone).getByLabel('Contact', { exact: true })
  await name.fill('Dropped')

  const address = /customers\/records$/
  // The request reaches the server through route.fetch, but the route is never fulfilled, so the
  // form doesn't learn that its record was stored. With times: 1 the second attempt goes through
  // untouched.
  const isStored = new Promise<void>((resolve) =>
    phone.route(address, (route) => route.fetch().then(() => resolve()), { times: 1 }),
  )
  await button(phone, 'Sure').click()
  // Without this wait the reload could come before the server has the record, and the colleague
  // would find nothing.
  await isStored
  await phone.reload()
  await name.waitFor()
  expect(await name.inputValue()).toBe('Dropped')
  // The second attempt now differs from what was stored: it carries a contact that the first one
  // lacked.
  await contact.fill('Ms Wong')

  // A colleague finds the record before its author knows that it is there.
  const colleague = await app.enter('grace', { path: customers })
  await top(colleague).getByRole('button', { name: 'Dropped' }).click()
  await top(colleague).getByLabel('Notes', { exact: true }).fill('Called back')
  await button(colleague, 'Save').click()
  await colleague.getByText('Update Successful').waitFor()
  await button(phone, 'Sure').click()

  const saved = top(phone).getByRole('button', { name: 'Dropped' })
  await saved.waitFor()
  // Two would mean that the second Sure had created the customer again instead of changing the
  // stored one.
  expect(await saved.count()).toBe(1)
  await saved.click()
  await contact.waitFor()
  expect(await contact.inputValue()).toBe('Ms Wong')
  // The author's form never showed this note, so saving it must leave a field alone that its
  // author didn't touch.
  expect(await top(phone).getByLabel('Notes', { exact: true }).inputValue()).toBe('Called back')

  await contact.fill('Mr Wong')
  await phone.reload()
  // Nothing is typed between the reload and this click, so the restored change must itself count
  // as unsaved.
  await button(phone, 'Save').click()
  await phone.getByText('Update Successful').waitFor()
  await phone.reload()
  await contact.waitFor()
  expect(await contact.inputValue()).toBe('Mr Wong')
  // A finished save has to clear what was kept. Otherwise this reload would bring the change back
  // as unsaved, and Save with it.
  expect(await button(phone, 'Save').count()).toBe(0)
})

test('what was typed in a dropped window returns to its page only, with the row that was still open', async () => {
  const phone = await app.enter('grace', { path: newVisit.replace('visits', 'orders') })
  phone.on('dialog', (question) => question.accept())
  const sent: string[] = []
  // Collects the methods of requests to the orders' records or to a single one of them. A PUT
  // after the POST would show up here and fail the comparison below.
  phone.on('request', (request) => {
    if (/orders\/records(\/|$)/.test(request.url())) sent.push(request.method())
  })
  await button(phone, 'new data').click()
  await top(phone).getByLabel('Quantity', { exact: true }).fill('8')
  await phone.reload()
  await top(phone).getByRole('row').getByText('8', { exact: true }).waitFor()
  // This first Sure must not send anything: the row with quantity 8 is still open, and the form
  // asks for it to be finished first.
  await button(phone, 'Sure').click()
  await top(phone).getByText('Open the row that you were filling in').waitFor()
  await top(phone).getByRole('row').getByText('8', { exact: true }).click()
  await top(phone).getByLabel('Price', { exact: true }).fill('4')
  await button(phone, 'Save').click()
  await button(phone, 'Sure').click()
  await phone.getByText('Created').waitFor()
  // Not everybody who may add a record may change it then.
  expect(sent).toEqual(['POST'])

  const name = top(phone).getByLabel('Customer', { exact: true })
  await phone.goto(app.address + newCustomer)
  await name.fill('Left behind')
  // This leaves the form with its text unsaved. The create form opened from the list is another
  // page, so it has to start empty.
  await phone.goto(app.address + customers)
  await button(phone, 'Create').click()
  await name.waitFor()
  expect(await name.inputValue()).toBe('')
})

test('a new order keeps its new customer, though the phone dropped both forms meanwhile', async () => {
  const phone = await app.enter('grace', { path: newVisit.replace('visits', 'orders') })
  phone.on('dialog', (question) => question.accept())
  await top(phone).getByLabel('Reason').fill('Opening party')
  await button(phone, 'Customer Please Select').click()
  await button(phone, 'Add Data').click()
  const name = top(phone).getByLabel('Customer', { exact: true })
  await name.fill('Called from the street')
  await phone.reload()
  // The text may be put back a moment after the field appears, so the value is polled rather than
  // read once.
  await expect.poll(() => name.inputValue()).toBe('Called from the street')
  await button(phone, 'Sure').click()
  // The order's form was dropped as well. It has to be rebuilt beneath the customer's, take the
  // new record as its choice and still hold its own Reason.
  await top(phone).locator('[data-field="orders-customer"]').getByText('Called from the street').waitFor()
  expect(await top(phone).getByLabel('Reason').inputValue()).toBe('Opening party')
})

test('what was typed in a dropped window is not shown to somebody else', async () => {
  const phone = await app.enter('grace', { path: newCustomer })
  phone.on('dialog', (question) => question.accept())
  const name = top(phone).getByLabel('Customer', { exact: true })
  await name.fill('Of Grace')
  // The form stays in this tab's history, so goBack can return to it after somebody else has
  // signed in.
  await phone.goto('about:blank')
  // A page of the same context shares cookies and local storage, so Priya's sign-in also holds for
  // the first tab.
  const other = await phone.context().newPage()
  app.control.endSessions()
  await other.goto(app.address + customers)
  await button(other, 'Sure').click()
  await signInAgain(other, 'priya')
  await button(other, 'Harbour Trading').click()
  await other.waitForURL(/workbench\/home/)
  await phone.goBack()
  await name.waitFor()
  expect(await name.inputValue()).toBe('')
})

test('what an action asks for is still being filled in when the phone has dropped the window', async () => {
  const phone = await app.enter('grace', { path: `${inquiry}3` })
  phone.on('dialog', (question) => question.accept())
  const asked = phone.getByRole('dialog')
  await button(phone, 'Add as customer').click()
  await asked.getByLabel('Customer', { exact: true }).fill('Met on the road')
  await phone.reload()
  await expect.poll(() => asked.getByLabel('Customer', { exact: true }).inputValue()).toBe('Met on the road')
  await button(phone, 'Sure').click()
  await phone.getByText('Operation Success').waitFor()
  await top(phone).getByRole('button', { name: 'Met on the road' }).first().waitFor()
  await phone.reload()
  // Waiting for a button of the loaded record keeps the count below from passing just because
  // nothing is drawn yet.
  await button(phone, 'Rate customer').waitFor()
  expect(await asked.count()).toBe(0)
})

/**
 * Returns right after pressing Login, without waiting for the outcome, because that differs:
 * callers wait for the page they expect. The demo people used here share one password.
 */
async function signInAgain(phone: Page, person: 'grace' | 'noah' | 'priya') {
  await top(phone).getByPlaceholder('Email').fill(emailOf(person))
  await top(phone).getByPlaceholder('Password').fill(password)
  await top(phone).getByText('I have read and agree to').click()
  await button(phone, 'Login').click()
}

test('whoever signs in again after their session has ended goes on typing, and nobody else does', async () => {
  const signIn = async (phone: Page, person: 'grace' | 'noah') => {
    await phone.getByText('Login has expired').waitFor()
    await button(phone, 'Sure').click()
    await signInAgain(phone, person)
  }
  const phone = await app.enter('grace', { path: newCustomer })
  const name = top(phone).getByLabel('Customer', { exact: true })
  // Limited to main, since the notice about the expired login has a Sure of its own.
  const submit = top(phone).getByRole('main').getByRole('button', { name: 'Sure' })
  await name.fill('Half a name')
  app.control.endSessions()
  // The form may have asked for something itself, and been refused.
  await submit.dispatchEvent('click')
  await signIn(phone, 'grace')
  await name.waitFor()
  expect(await name.inputValue()).toBe('Half a name')
  await submit.click()
  await top(phone).getByRole('button', { name: 'Half a name' }).waitFor()

  await phone.goto(app.address + newCustomer)
  await name.fill('Not for others')
  app.control.endSessions()
  // A dispatched event skips the checks of a real click, which would wait for as long as a notice
  // covers the button.
  await submit.dispatchEvent('click')
  await signIn(phone, 'noah')
  // Noah gets a page of his own instead of the form that Grace left.
  await phone.waitForURL(/set-name/)
  expect(await phone.getByLabel('Customer').count()).toBe(0)
})

test('typing outlives a sign-in in another window, and a forgotten password', async () => {
  const phone = await app.enter('grace', { path: newCustomer })
  const other = await phone.context().newPage()
  await other.goto(app.address + newCustomer)
  const nameOn = (window: Page) => top(window).getByLabel('Customer', { exact: true })
  // A window learns of the ended session when a request of its own is refused, so each one is made
  // to send something and is then awaited.
  const endSession = async (...windows: Page[]) => {
    app.control.endSessions()
    for (const window of windows) {
      // The form may have asked for something itself, and been refused.
      await top(window).getByRole('main').getByRole('button', { name: 'Sure' }).dispatchEvent('click')
      await window.getByText('Login has expired').waitFor()
    }
  }
  await nameOn(phone).fill('Here')
  await nameOn(other).fill('There')
  // Both must have noticed before one signs in, or the other would go on with the new session and
  // never show the notice.
  await endSession(phone, other)
  await button(phone, 'Sure').click()
  await signInAgain(phone, 'grace')
  await nameOn(phone).waitFor()
  // The first Sure answers the notice. The second submits the form without a login here, as the
  // sign-in in the first window counts for both.
  await button(other, 'Sure').click()
  await button(other, 'Sure').click()
  await top(other).getByRole('button', { name: 'There' }).waitFor()

  await endSession(phone)
  await button(phone, 'Sure').click()
  await button(phone, 'Reset').click()
  await top(phone).getByRole('textbox').fill(emailOf('grace'))
  await button(phone, 'Next Step').click()
  // Registered before the captcha is solved, as that sends for the code. The code may be read only
  // once the response is in.
  const sent = phone.waitForResponse('**/otp/apply')
  await solveCaptcha(phone)
  await sent
  await top(phone).getByRole('textbox').fill(app.control.lastOneTimeCode()!)
  // Setting the same password again lets signInAgain work unchanged.
  await top(phone).getByPlaceholder('Please set a new').fill(password)
  await top(phone).getByPlaceholder('Please confirm the new').fill(password)
  await button(phone, 'Sure').click()
  await signInAgain(phone, 'grace')
  await expect.poll(() => nameOn(phone).inputValue()).toBe('Here')
})

test('a choice that was refused is there once the user has signed in again', async () => {
  const phone = await app.enter('grace', { path: newVisit.replace('visits', 'orders') })
  await top(phone).getByLabel('Reason').fill('Autumn')
  app.control.endSessions()
  await button(phone, 'Customer Please Select').click()
  await phone.getByText('Login has expired').waitFor()
  await button(phone, 'Sure').click()
  await signInAgain(phone, 'grace')
  // The picker opens without a second tap: the refused choice is taken up again after the sign-in.
  await phone.getByRole('dialog').getByText('Zephyr Sailing').first().waitFor()
})
