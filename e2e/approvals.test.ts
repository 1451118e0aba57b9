/*
 * Follows approval tasks from the request to the decision, mostly with two people in windows of
 * their own: one acts, and the other has to learn of it or is working with an outdated view.
 * Routes on a page hold back, fail or lose single answers, to show that the app goes by the state
 * of the task and not by the answer alone. The usual path is enter, which opens a task list, then
 * row to pick a task and tap and told to act and read the message.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { PersonId } from '../server/demo/people.ts'
import { button, choices, top, useApp } from './support.ts'

const app = useApp()

const enter = (person: PersonId, path = '/m/pages/approval-processes/index?type=todo') =>
  app.enter(person, { path })

/** A task in the list, by what it is about. */
const row = (page: Page, text: string) => top(page).locator('.approval-row', { hasText: text })
const tap = (page: Page, name: string) => button(page, name).click()
const told = (page: Page, text: string) => page.getByText(text, { exact: true }).waitFor()

/**
 * The 1 in 'Sure (1)' is the number of people chosen, so the last click also checks that the
 * choice has been counted.
 */
async function choosePerson(page: Page, name: string) {
  const drawer = top(page).getByRole('dialog', { name: 'Select Member' })
  await drawer.getByRole('searchbox').fill(name)
  await drawer.getByRole('radio', { name }).check()
  await drawer.getByRole('button', { name: 'Sure (1)' }).click()
}

/** Draws a line across the paper. */
async function sign(page: Page) {
  const paper = top(page).locator('.signature-pad canvas')
  // hover takes positions within the paper, page.mouse positions within the window, hence x and y
  // in the moves below. On a paper 300 wide at x = 30, the line runs from 90 over 180 to 270.
  const { x, y, width, height } = (await paper.boundingBox())!
  // A dialog that has just closed there keeps taps away for a moment.
  await paper.hover({ position: { x: width * 0.2, y: height * 0.6 } })
  // Must come after hover, which waits until the paper really receives the pointer. The plain
  // mouse calls wait for nothing, and the line would be lost.
  await page.mouse.down()
  await page.mouse.move(x + width * 0.5, y + height * 0.3, { steps: 4 })
  await page.mouse.move(x + width * 0.8, y + height * 0.6, { steps: 4 })
  await page.mouse.up()
}

/** The server does what it is asked, and nobody hears of it. */
const loseAnswer = (page: Page, address: string) =>
  page.route(address, async (route) => {
    // The order matters: fetch carries the request through to the server, and only then does the
    // page see a broken connection.
    await route.fetch()
    await route.abort()
  })

/**
 * Lists the last part of the path of each POST from this call on, so '…/attachments' gives
 * 'attachments'. The array goes on growing after it is returned, so a test can compare it several
 * times.
 */
const writes = (page: Page) => {
  const seen: string[] = []
  page.on('request', (request) => {
    if (request.method() === 'POST') seen.push(new URL(request.url()).pathname.split('/').at(-1)!)
  })
  return seen
}

test('somebody asks for leave, somebody else changes, signs and passes it, and the first one reads that', async () => {
  const asking = await enter(
    'priya',
    '/m/pages/worksheets/worksheet-form/create?appId=leave&worksheetId=requests',
  )
  await top(asking).getByLabel('Reason').fill('Sailing course')
  for (const day of ['From', 'Until']) {
    await top(asking).getByRole('button', { name: day }).click()
    await top(asking).getByRole('dialog').getByRole('button', { name: 'Sure' }).click()
    // Once a day is chosen, the button's name goes on with a value that begins with 2. Waiting for
    // it makes sure that one choice is taken over before the next dialog opens.
    await top(asking)
      .getByRole('button', { name: new RegExp(`^${day} 2`) })
      .waitFor()
  }
  // Limited to the main part of the page, because the dialogs have a 'Sure' of their own.
  const send = top(asking).getByRole('main').getByRole('button', { name: 'Sure' })
  await Promise.all([asking.waitForResponse('**/requests/records'), send.click()])

  const deciding = await app.enter('grace')
  await deciding.locator('.tab-bar').getByText(/^\d+$/).waitFor()
  await deciding.getByText('Message', { exact: true }).click()
  await top(deciding).getByRole('tab', { name: 'Workflow' }).click()
  const message = top(deciding).locator('article', { hasText: 'Sailing course' })
  await message.getByRole('button', { name: 'Go to Approval' }).click()
  // The approver changes the request itself, too; the asking side looks for this check mark at the
  // end.
  await top(deciding).getByRole('checkbox', { name: 'Sick' }).check()
  await tap(deciding, 'Pass')
  await told(deciding, 'Approval Comments')

  // A signature is something to lose, too.
  await sign(deciding)
  await deciding.goBack()
  await tap(deciding, 'Cancel')
  await tap(deciding, 'Handwritten signature')

  const sent = writes(deciding)
  await top(deciding).getByPlaceholder('Please Fill In').fill(' Fair winds! ')
  await tap(deciding, 'Sure')
  // The page has to stop this by itself. Nothing may be sent, which the comparison of `sent` below
  // confirms, since it holds only the later upload.
  await told(deciding, 'Signature Cannot be empty')
  await sign(deciding)
  // Without the signature nothing is decided.
  await deciding.route('**/attachments', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 })
  await Promise.all([deciding.waitForResponse('**/attachments'), tap(deciding, 'Sure')])
  // After the failed upload the button has to come back, or the decision could not be tried again.
  await expect.poll(() => button(deciding, 'Sure').isEnabled()).toBe(true)
  expect(sent).toEqual(['attachments'])
  await button(deciding, 'Sure').dblclick()
  await row(deciding, 'Moving house').waitFor()
  // The failed upload, the repeated one, then the decision. The double click must not add a second
  // 'pass', and the decision must not overtake the signature.
  expect(sent).toEqual(['attachments', 'attachments', 'pass'])
  expect(await row(deciding, 'Sailing course').count()).toBe(0)
  await deciding.goBack()
  await top(deciding)
    .getByRole('button', { name: /^My Backlog/ })
    .waitFor()

  await asking.goto(`${app.address}/m/pages/approval-processes/index?type=myInitiate`)
  const launched = row(asking, 'Sailing course')
  await launched.getByText('Approved').waitFor()
  await launched.click()
  await top(asking).getByRole('checkbox', { name: 'Sick', checked: true }).waitFor()
  // count() doesn't wait, so this stands after the check mark, when the task is known to be on the
  // page.
  expect(await button(asking, 'Pass').count()).toBe(0)
  await tap(asking, 'Process')
  const steps = top(asking).getByRole('dialog').getByRole('listitem')
  // Counting starts at 0, so this is the second step, the one with Grace's decision.
  await steps.nth(1).getByText('Fair winds!', { exact: true }).waitFor()
  const signature = steps.nth(1).getByRole('img', { name: 'Handwritten signature' })
  // naturalWidth is 0 until the picture has loaded, hence the poll. A picture that can't be
  // fetched would never get past it.
  await expect.poll(() => signature.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(686)
})

test('a task is handed to somebody else, who decides, and the old message says so', async () => {
  const grace = await enter('grace')
  // The list asks for the task first, then its page does.
  let asked = 0
  // The pattern ends with the 24 digits, so addresses that go on after them aren't counted.
  // Request 1 passes, 2 is cut off and brings up 'Retry', and 3 passes again.
  await grace.route(/approval_processes\/[0-9a-f]{24}$/, (route) =>
    ++asked === 2 ? route.abort() : route.continue(),
  )
  await row(grace, '回老家过年').click()
  await tap(grace, 'Retry')
  await tap(grace, 'More')
  await expect.poll(() => choices(grace)).toEqual(['Transfer', 'Sign', 'Cancel'])
  await tap(grace, 'Transfer')
  // Sent without a person first, to see that the page insists on one.
  await tap(grace, 'Sure')
  await told(grace, 'Transfer To Cannot be empty')
  await tap(grace, 'Click to select referee')
  await choosePerson(grace, 'Priya Shah')
  await top(grace).getByPlaceholder('Please Fill In').fill('You know the dates better')
  await tap(grace, 'Sure')
  await row(grace, 'Moving house').waitFor()
  expect(await row(grace, '回老家过年').count()).toBe(0)

  // The message was written before the transfer and still offers its button. It has to say what
  // became of the task instead of opening it for a decision.
  await grace.goto(`${app.address}/m/pages/message/home/index`)
  await top(grace).getByRole('tab', { name: 'Workflow' }).click()
  const message = top(grace).locator('article', { hasText: '回老家过年' })
  await message.getByRole('button', { name: 'Go to Approval' }).click()
  await told(grace, 'The to-do list has been forwarded. Please contact the administrator for handling')

  const priya = await enter('priya')
  await row(priya, '回老家过年').click()
  await tap(priya, 'Refuse')
  await top(priya).getByPlaceholder('Please Fill In').waitFor()
  // The first 'Refuse' opens the form, this one sends it. A refusal without a comment is turned
  // down, so the same button is needed once more after filling it in.
  await tap(priya, 'Refuse')
  await told(priya, 'Approval Comments Cannot be empty')
  await top(priya).getByPlaceholder('Please Fill In').fill('Not this week')
  await tap(priya, 'Refuse')
  await row(priya, 'Mesin kopi').waitFor()
  await top(priya).getByRole('tab', { name: 'Handled by Me' }).click()
  await row(priya, '回老家过年').getByText('Rejected', { exact: true }).waitFor()
})

test('whoever comes second is told, and sees the list as it is now', async () => {
  // Both read Chinese, each in another script, once their accounts are known.
  const [first, second] = [await app.enter('xiaoming'), await app.enter('chikeung')]
  await tap(first, '我的待办 2')
  await tap(second, '我的待辦 2')
  // The second list has to be loaded before the first person submits, or there would be no
  // outdated row to tap later.
  await row(second, '叉车轮胎').waitFor()
  await row(first, '叉车轮胎').click()
  // Submitted with the order number still empty, which must raise an alert and keep the task open.
  await tap(first, '提交')
  await top(first).getByRole('alert').first().waitFor()
  await top(first).getByLabel('Supplier’s order number').fill('JY-17')
  // Whoever takes it over would begin anew.
  await tap(first, '更多')
  await first.getByRole('dialog').getByRole('button').first().click()
  await first.getByText('你已输入的数据还没保存').waitFor()
  await tap(first, '取消')
  await loseAnswer(first, '**/filling')
  await tap(first, '提交')
  // Though the answer was lost, the task is done on the server, so the page has to go on to a list
  // without it.
  await row(first, '冷库门锁').waitFor()
  expect(await row(first, '叉车轮胎').count()).toBe(0)

  await row(second, '叉车轮胎').click()
  // The outdated row still opens, but leads to the notice that somebody has already filled it in.
  // After that the list catches up.
  await told(second, '已填寫(無需填寫)')
  await row(second, '叉车轮胎').waitFor({ state: 'detached' })
  await row(second, '冷库门锁').waitFor()
})

test('what was typed for a task outlives its window, unless somebody else was faster', async () => {
  const deciding = await enter('grace')
  // Leaving a page with unsaved text can make the browser ask back. Accepting lets the reload go
  // ahead; a listener that did neither would leave the page hanging.
  deciding.on('dialog', (question) => question.accept())
  await row(deciding, 'Camera').click()
  await tap(deciding, 'Refuse')
  const comment = top(deciding).getByPlaceholder('Please Fill In')
  await comment.fill('Ask again in spring')
  await deciding.reload()
  await expect.poll(() => comment.inputValue()).toBe('Ask again in spring')

  const [slow, fast] = [await enter('xiaoming'), await enter('chikeung')]
  slow.on('dialog', (question) => question.accept())
  const orderNumber = (page: Page) => top(page).getByLabel('Supplier’s order number')
  // Both open the task while it is still free, so that the slow one has a draft when the fast one
  // submits.
  for (const page of [slow, fast]) await row(page, '冷库门锁').click()
  await orderNumber(slow).fill('SLOW-1')
  await slow.reload()
  await expect.poll(() => orderNumber(slow).inputValue()).toBe('SLOW-1')
  await orderNumber(fast).fill('FAST-1')
  await tap(fast, '提交')
  await row(fast, '冷库门锁').waitFor({ state: 'detached' })
  // The same reload as before, now with the task done. The draft 'SLOW-1' must give way to the
  // saved 'FAST-1', or the page would show a number that nobody submitted.
  await slow.reload()
  await told(slow, '已填写(无需填写)')
  await expect.poll(() => orderNumber(slow).inputValue()).toBe('FAST-1')
})

test('a handler’s own change is no news to them, though its answer was lost', async () => {
  const page = await enter('priya')
  await row(page, 'Mesin kopi').click()
  await top(page).getByLabel('From', { exact: true }).fill('Kopi Pagi')
  let isSaved = false
  await page.route('**/filling', (route) => {
    isSaved = true
    return route.continue()
  })
  // Nor does the record arrive as it was saved.
  await page.route('**/show_record', (route) => {
    // The flag is read and cleared in one go, so one renewal after a save fails and later ones
    // pass.
    const isRenewal = isSaved
    isSaved = false
    return isRenewal ? route.abort() : route.continue()
  })
  // Routes added later are asked first, so this one takes the first save: the server stores it,
  // the answer is lost, and isSaved stays false. A further save falls to the handler above, and
  // the next show_record after it is cut off.
  await page.route('**/filling', (route) => route.fetch().then(() => route.abort()), { times: 1 })
  await tap(page, 'Buy it')
  await told(page, 'Service error, please try again')
  await tap(page, 'Buy it')
  // Reaching the comment shows that the value she saved herself isn't taken for somebody else's
  // change.
  await told(page, 'Approval Comments')
  await tap(page, 'Sure')
  await row(page, 'Mesin kopi').waitFor({ state: 'detached' })
  await row(page, '手持扫码枪').waitFor()
})

test('the link to a task opens it for somebody who is in another organization', async () => {
  const page = await enter('grace')
  await row(page, 'Moving house').click()
  await top(page).getByLabel('Reason').waitFor()
  // The address alone has to be enough to find the task, including the organization it belongs to.
  const link = page.url()

  const elsewhere = await app.enter('grace', { team: 'Sunrise Bakery' })
  // Not everybody who decides is let into the application.
  await elsewhere.route('**/t/applications/*', (route) => route.fulfill({ status: 404, json: {} }))
  await elsewhere.goto(link)
  await expect.poll(() => top(elsewhere).getByLabel('Reason').inputValue()).toBe('Moving house')
})

test('the list is narrowed by words, state and filter', async () => {
  const page = await enter('grace', '/m/pages/approval-processes/index?type=handling')
  await row(page, 'Label printer').waitFor()
  const rows = () => top(page).locator('.approval-row .detail').allInnerTexts()

  await tap(page, 'Search')
  // The blanks around the word must not count: 'Label printer' still has to be found.
  await top(page).getByRole('searchbox').fill('  purchase ')
  await tap(page, 'Sure')
  // Waiting for a row to vanish proves that the narrowed list has arrived. 'Label printer' alone
  // was there before the search, too.
  await row(page, 'Moving house').waitFor({ state: 'detached' })
  await row(page, 'Label printer').waitFor()

  await tap(page, 'Filter')
  await tap(page, 'Process Name Please Select Process Name')
  // A process can be chosen only after its application, so the tap brings a hint.
  await told(page, 'Please Select Application')
  await tap(page, 'Sponsor Please Select Sponsor')
  await choosePerson(page, 'Grace Chan')
  await tap(page, 'Inquire')
  // The word and the sponsor count together, and one row is left that fits both.
  await expect.poll(rows).toEqual(['Label printer'])

  // The 1 is the number of filters set, here the sponsor. The searched word isn't counted; it has
  // its own button to clear it.
  await tap(page, 'Filter 1')
  await tap(page, 'Reset')
  await page.keyboard.press('Escape')
  await tap(page, 'Clear purchase')
  await expect.poll(async () => (await rows()).length).toBeGreaterThan(3)

  await tap(page, 'All')
  await tap(page, 'Rejected')
  await expect.poll(rows).toEqual(['Wedding of my sister'])
})

test('a lost answer or a late decision ends in what the task came to', async () => {
  const [grace, budi] = [await enter('grace'), await enter('budi')]
  await row(budi, 'Surabaya').click()
  // Budi's page must show the open task before Grace decides, so that his own decision comes too
  // late.
  await button(budi, 'Lulus').waitFor()

  await row(grace, 'Surabaya').click()
  await top(grace).getByRole('checkbox', { checked: false }).check()
  await tap(grace, 'Refuse')
  await top(grace).getByPlaceholder('Please Fill In').fill('Too busy')
  await tap(grace, 'Back')
  // Going back with a comment typed brings up a question. 'Cancel' stays, so that 'Refuse' below
  // sends the comment as it was.
  await tap(grace, 'Cancel')
  await loseAnswer(grace, '**/refuse')
  await tap(grace, 'Refuse')
  await told(grace, 'Rejected')
  await row(grace, 'Moving house').waitFor()
  expect(await row(grace, 'Surabaya').count()).toBe(0)

  const kinds = top(budi).getByRole('checkbox', { disabled: false })
  // Two boxes that can still be changed: in Budi's window the task looks open although it has been
  // refused. After his late tap none may be left.
  expect(await kinds.count()).toBe(2)
  await tap(budi, 'Lulus')
  await told(budi, 'Ditolak (Tidak Perlu Persetujuan)')
  await button(budi, 'Lulus').waitFor({ state: 'detached' })
  await expect.poll(() => kinds.count()).toBe(0)
})

test('a task that asks for a signature can be passed by keyboard', async () => {
  const page = await enter('grace')
  await row(page, 'Moving house').press('Enter')
  for (const name of ['Pass', 'Sign with my name', 'Sure']) {
    // Unlike click, press doesn't wait until a button is enabled, and Enter on a disabled one does
    // nothing. The three buttons follow one another, each on the step that the one before has
    // opened.
    await expect.poll(() => button(page, name).isEnabled()).toBe(true)
    await button(page, name).press('Enter')
  }
  await top(page).getByRole('tab', { name: 'Handled by Me' }).press('Enter')
  const passed = row(page, 'Moving house').filter({ hasText: '黃志強' })
  await passed.getByText('Approved', { exact: true }).waitFor()
})

test('nobody decides about a price that they haven’t seen', async () => {
  const deciding = await enter('priya')
  await row(deciding, 'Standing desk').click()
  const price = top(deciding).getByLabel('Price', { exact: true })
  await expect.poll(() => price.inputValue()).toBe('4100')

  // Leads to the record behind Priya's task, so that Grace changes the price outside the approval.
  const record = 'appId=invoices&worksheetId=purchases&recordId=purchases-6'
  const changing = await enter('grace', `/m/pages/worksheets/worksheet-form/index?${record}`)
  async function change(amount: string) {
    await top(changing).getByLabel('Price', { exact: true }).fill(amount)
    await tap(changing, 'Save')
    // The note about unsaved edits goes away once the change is saved. Without this wait Priya
    // might decide before the server knows the new price.
    await top(changing).getByText('already edited').waitFor({ state: 'detached' })
  }
  const news = 'Somebody has changed this meanwhile. Look at it again before you decide'

  // The price goes from 4100 to 41000 before her first tap, which is stopped and shows the new
  // amount. Having seen it, she gets as far as the comment.
  await change('41000')
  await tap(deciding, 'Buy it')
  await told(deciding, news)
  expect(await price.inputValue()).toBe('41000')
  await tap(deciding, 'Buy it')
  await told(deciding, 'Approval Comments')
  // Changed once more while the comment is open. The last 'Sure' must be stopped as well, and the
  // form behind it then shows 410000.
  await change('410000')
  await tap(deciding, 'Sure')
  await told(deciding, news)
  await deciding.goBack()
  await expect.poll(() => price.inputValue()).toBe('410000')
})
