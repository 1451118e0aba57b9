/*
 * Tests organizations through the server's routes: founding and changing them, joining by request
 * or invitation, their departments, and the messages that come of it. The shared demo is started
 * anew before each test, so nothing carries over from one to the next. signIn gives a function
 * that makes calls as that person, in the organization named second, and most tests compare what
 * different people get from the same route.
 */
import { beforeEach, expect, it } from 'vitest'
import type { Department, Member, Organization } from '../src/api/types/organizations.ts'
import { seedDemo } from './demo/seed.ts'
import { startDemo } from './testClient.ts'

const tenant = '/tenant/api/v1/t'

let demo: ReturnType<typeof startDemo>
beforeEach(() => {
  demo = startDemo()
})

it('lists the own organizations page by page, each once', async () => {
  const call = await demo.signIn('priya')
  // Both pages are asked for at once. With 13 organizations, the first holds 10 and the second 3.
  const pages = [1, 2].map((page) => call(`GET ${tenant}/organizations?page=${page}&size=10`))
  const [first, second] = (await Promise.all(pages)).map(({ body }) => body.data)
  expect(first.total).toBe(13)
  const ids = [...first.records, ...second.records].map(({ id }: Organization) => id)
  // The set drops repeated ids, so 13 means that none came twice and none was skipped.
  expect(new Set(ids).size).toBe(13)
})

it('makes its founder the owner of a new organization', async () => {
  const call = await demo.signIn('noah')
  // nickName is what the founder is called in the new organization, as the call below shows.
  const form = { name: 'Noah & Co', nickName: 'Noah', industry: '2', scale: 'LESS_THAN_10' }
  const { body } = await call(`POST ${tenant}/organizations`, form)
  expect(body.data).toMatchObject({ name: 'Noah & Co', ownerFlag: true, adminFlag: true, memberCount: 1 })
  // Noah signed in before the organization existed, so the header names it for this call.
  const founder = await call(`GET ${tenant}/users/me`, undefined, { 'x-tenant-id': body.data.id })
  expect(founder.body.data.nickname).toBe('Noah')

  // Blanks alone don't make a name. The answer says which field is wrong.
  const nameless = await call(`POST ${tenant}/organizations`, { ...form, name: '  ' })
  expect(nameless).toMatchObject({ status: 400, body: { fieldErrors: [{ field: 'name' }] } })
})

it('tells people from outside who works there, and not how to reach them', async () => {
  // Reads the same colleague, Grace, through the eyes of different people.
  const read = async (person: string) => {
    const call = await demo.signIn(person, 'harbour')
    const { records } = (await call(`GET ${tenant}/users?userIds=grace`)).body.data
    return records.map(({ nickname, email, phone }: Member) => [nickname, email, phone])
  }
  expect(await read('chikeung')).toEqual([['Grace Chan', 'grace@harbour.example', '85261234501']])
  // Oscar is from outside: the name is there, and the address and the number come as empty
  // strings.
  expect(await read('oscar')).toEqual([['Grace Chan', '', '']])
})

it('is changed by its administrators only', async () => {
  const form = { name: 'Harbour', industry: '2', scale: 'MORE_THAN_500', location: 'Kowloon' }
  const route = `PUT ${tenant}/organizations/harbour`
  // Chikeung belongs to the organization without being an administrator, and Noah doesn't belong
  // to it. Both are refused alike.
  expect((await (await demo.signIn('chikeung', 'harbour'))(route, form)).status).toBe(403)
  expect((await (await demo.signIn('noah'))(route, form)).status).toBe(403)
  const budi = await demo.signIn('budi', 'harbour')
  // This answer isn't looked at. Reading the organization back shows that the change was kept.
  await budi(route, form)
  expect((await budi(`GET ${tenant}/organizations`)).body.data.records[0]).toMatchObject(form)
})

it('is joined by asking, and left again while nobody has answered', async () => {
  const call = await demo.signIn('noah')
  // Takes the query as it stands, so that a test can ask for certain states or for none.
  const mine = async (states: string) =>
    (await call(`GET ${tenant}/organizations${states}`)).body.data.records.map(
      (team: Organization) => team.memberStatus,
    )

  expect((await call(`POST ${tenant}/employees/apply_join`, { code: 'NOWHERE1' })).status).toBe(400)
  // The code is accepted in small letters too. The next call asks again in capitals and is
  // refused, because the first request is still open.
  await call(`POST ${tenant}/employees/apply_join`, { code: 'harbour1', nickname: 'Noah' })
  expect((await call(`POST ${tenant}/employees/apply_join`, { code: 'HARBOUR1' })).status).toBe(400)
  expect(await mine('?memberStatus=PENDING&memberStatus=ACTIVE')).toEqual(['PENDING'])
  // Without a state in the query, an organization that hasn't answered yet isn't listed.
  expect(await mine('')).toEqual([])
  // Having asked isn't enough to work there.
  expect((await call(`POST ${tenant}/organizations/switch`, { organizationId: 'harbour' })).status).toBe(403)

  // The id is that of the organization, not of the request.
  expect((await call(`POST ${tenant}/employees/remove_join`, { id: 'harbour' })).status).toBe(200)
  expect(await mine('?memberStatus=PENDING')).toEqual([])
})

it('tells who helps from outside how to join: the team isn’t among theirs', async () => {
  const oscar = await demo.signIn('oscar')
  // Noah could ask with this very code. Oscar gets an explanation instead, as he already helps
  // this team from outside.
  const { status, body } = await oscar(`POST ${tenant}/employees/apply_join`, { code: 'HARBOUR1' })
  expect([status, body.message]).toEqual([400, expect.stringContaining('ask the team to invite you')])
})

it('is joined by an invitation, which only the invited person can accept', async () => {
  const ivy = await demo.signIn('ivy')
  // The flag asks for invitations that haven't been answered.
  const pending = `GET ${tenant}/member_invites?page=1&size=5&sort=createdAt,DESC&activationFlag=false`
  const { total, records } = (await ivy(pending)).body.data
  expect(total).toBe(1)
  expect(records[0]).toMatchObject({ teamId: { id: 'harbour' }, inviteAccountId: { nickname: 'Grace Chan' } })

  // This code belongs to the organization, not to the invitation, so knowing it doesn't prove that
  // somebody was invited.
  const accept = { code: records[0].teamId.code }
  const stranger = await demo.signIn('noah')
  // Nobody has invited Noah, so the right code is of no use to him here.
  expect((await stranger(`POST ${tenant}/employees/agree_invitation`, accept)).status).toBe(400)
  // The second time, the first answer was lost.
  expect((await ivy(`POST ${tenant}/employees/agree_invitation`, accept)).status).toBe(200)
  // Accepting again has to succeed as well, or a client that repeats the call would report a
  // failure for something that worked.
  expect((await ivy(`POST ${tenant}/employees/agree_invitation`, accept)).status).toBe(200)
  expect((await ivy(pending)).body.data.total).toBe(0)
  expect((await ivy(`GET ${tenant}/organizations`)).body.data.records).toMatchObject([{ id: 'harbour' }])
})

it('invites people who then find the invitation among their messages', async () => {
  const form = {
    nickname: 'Noah',
    mobilePrefix: '852',
    mobilePhone: '61234508',
    jobIds: '',
    departmentIds: ['sales-team'],
  }
  // The form asks by phone and names a department, which matters once Noah has accepted.
  const route = `POST ${tenant}/members/invitation`
  expect((await (await demo.signIn('chikeung', 'harbour'))(route, form)).status).toBe(403)
  // Whoever has asked to join can be invited as well.
  const noah = await demo.signIn('noah')
  await noah(`POST ${tenant}/employees/apply_join`, { code: 'HARBOUR1' })
  const grace = await demo.signIn('grace', 'harbour')
  expect((await grace(route, form)).status).toBe(200)
  // The same invitation can't be sent twice.
  expect((await grace(route, form)).status).toBe(400)
  // The same person, reached by email this time. Noah now has two open invitations from one
  // organization.
  const byMail = { nickname: 'Noah', email: 'noah@harbour.example', departmentIds: form.departmentIds }
  expect((await grace(route, byMail)).status).toBe(200)

  // The newest message comes first.
  const message = (await noah(`GET ${tenant}/messages?type=NOTIFY&page=1&size=10`)).body.data.records[0]
  // The last segment of the message carries the id of the invitation, which its reader can then
  // open.
  const { memberInvitationId } = message.data.at(-1)
  expect((await noah(`GET ${tenant}/member_invites/${memberInvitationId}`)).body.data.teamId.id).toBe(
    'harbour',
  )
  // Accepting goes by the code of the organization and names neither of the two invitations.
  await noah(`POST ${tenant}/employees/agree_invitation`, { code: 'HARBOUR1' })
  // The other invitation is answered as well.
  expect((await noah(`GET ${tenant}/member_invites`)).body.data.total).toBe(0)
  // Answering an invitation also marks its message as read.
  expect((await noah(`GET ${tenant}/messages?type=NOTIFY&readFlag=false`)).body.data.total).toBe(0)
  // The department named in the invitation now counts Noah among its people.
  const sales = (await grace(`GET ${tenant}/users?departmentId=sales-team`)).body.data.records
  expect(sales.map(({ id }: { id: string }) => id)).toContain('noah')
})

it('keeps every invitation for whoever registers later, also once they belong to a team', async () => {
  // Two teams invite an address that has no account yet.
  for (const [person, team] of [
    ['grace', 'harbour'],
    ['priya', 'archive'],
  ] as const) {
    const invite = await demo.signIn(person, team)
    await invite(`POST ${tenant}/members/invitation`, { nickname: 'Mei Lin', email: 'mei@home.example' })
  }
  const headers = await register('mei@home.example')
  // Joins the second team only. The invitation of the first stays open.
  await demo.call(`POST ${tenant}/employees/agree_invitation`, { code: 'LIGHTHS1' }, headers)

  // The message from Harbour Trading is still unread, and the one whose invitation was accepted is
  // gone from this list.
  const unread = `GET ${tenant}/messages?type=NOTIFY&readFlag=false&page=1&size=10`
  const { records } = (await demo.call(unread, undefined, headers)).body.data
  expect(records.map(({ detail }: { detail: string }) => detail)).toEqual([
    'Grace Chan invited you to join Harbour Trading',
  ])
})

/** What the calls of a new account carry. */
async function register(email: string) {
  const address = { type: 'REGISTER', email }
  await demo.call('POST /api/auth/otp/apply', { ...address, ...(await demo.solveCaptcha()) })
  // The demo hands out the code that was sent last, so it is read after applying and before
  // anybody else applies.
  const account = { ...address, password: 'letters12', code: demo.control.lastOneTimeCode() }
  await demo.call('POST /api/auth/register', account)
  const { body } = await demo.token({ grant_type: 'password', username: email, password: 'letters12' })
  // No organization is named here. A test that needs one adds the x-tenant-id header.
  return { authorization: `Bearer ${body.access_token}` }
}

it('calls a new member as the inviter did, until they have a name of their own', async () => {
  const route = `POST ${tenant}/members/invitation`
  await (
    await demo.signIn('grace', 'harbour')
  )(route, { nickname: 'Mei Lin', email: 'mei@home.example' })
  const headers = await register('mei@home.example')
  // The nickName sent on accepting doesn't replace the name that the inviter gave.
  await demo.call(`POST ${tenant}/employees/agree_invitation`, { code: 'HARBOUR1', nickName: 'mei' }, headers)
  const inside = { ...headers, 'x-tenant-id': 'harbour' }
  expect((await demo.call(`GET ${tenant}/users/me`, undefined, inside)).body.data.nickname).toBe('Mei Lin')
})

it('invites nobody whom the invitation would not reach, nor anybody twice', async () => {
  const grace = await demo.signIn('grace', 'harbour')
  // Gives "invited" or the reason for the refusal, so that each case below fits on one line.
  const invite = async (form: object) => {
    // The form comes after the default nickname and can replace it.
    const { status, body } = await grace(`POST ${tenant}/members/invitation`, { nickname: 'Ann', ...form })
    return status === 200 ? 'invited' : body.message
  }
  const known = 'This person already belongs to the team or has been invited'
  // The blank in the number doesn't hide that it belongs to somebody on the team. Neither do the
  // capitals in the email address below.
  expect(await invite({ mobilePrefix: '852', mobilePhone: '6123 4502' })).toBe(known)
  expect(await invite({ email: 'BUDI@harbour.example' })).toBe(known)
  expect(await invite({ mobilePrefix: '852', mobilePhone: '12' })).toMatch(/phone/)
  expect(await invite({ email: 'ann@' })).toMatch(/email/)
  expect(await invite({ nickname: '  ', email: 'ann@harbour.example' })).toMatch(/required/)
  // A department that doesn't exist stops the whole invitation.
  expect(await invite({ email: 'ann@harbour.example', departmentIds: ['deleted-team'] })).toMatch(/no longer/)
  // The same address works now, so the refusals before it have left no invitation behind.
  expect(await invite({ email: 'ann@harbour.example' })).toBe('invited')
})

it('shows somebody with a team of their own what waits in the one that they help', async () => {
  // Uses a demo of its own in place of the shared one, because the data has to be changed while it
  // is seeded.
  const { signIn } = startDemo({
    seed(platform) {
      // Has to run first, or the update would find no tasks to hand over to Oscar.
      seedDemo(platform)
      platform.db.run(
        `UPDATE processTasks SET userId = 'oscar' WHERE userId = 'grace' AND status = 'PENDING'`,
      )
    },
  })
  const oscar = await signIn('oscar')
  const team = { name: 'Lim & Co', industry: '2', scale: 'LESS_THAN_10', location: '', nickName: 'Oscar' }
  const { id } = (await oscar(`POST ${tenant}/organizations`, team)).body.data
  // From here on Oscar calls from his own organization, while the things that he asks for belong
  // to the one he helps.
  const atHome = await signIn('oscar', id)
  // Some routes answer with a page of records and others with a plain list. Both are counted.
  const count = async (path: string) => {
    const { data } = (await atHome(`GET ${path}`)).body
    return (data.records ?? data).length
  }
  const worksheets = '/worksheet/api/v1/t'
  await atHome(`POST ${worksheets}/star_applications`, { applicationId: 'projects' })
  const options = { printType: [], sendMessageFlag: true }
  // Asking for a print with sendMessageFlag leaves a message, which is counted further down.
  await atHome(`POST ${worksheets}/worksheets/tasks/records/tasks-1/print`, { templateId: options })

  expect(await count(`${worksheets}/star_applications`)).toBe(1)
  expect(await count(`${worksheets}/applications?search=proj`)).toBe(1)
  // Unlike the search, the plain list keeps to the organization at hand, which has no applications
  // yet.
  expect(await count(`${worksheets}/applications`)).toBe(0)
  expect(await count(`${tenant}/messages?type=NOTIFY`)).toBe(1)
  const tasks = '/workflow/api/v1/t/approval_processes'
  const { records } = (await atHome(`GET ${tasks}?status=PENDING`)).body.data
  const task = records.find(({ worksheetId }: { worksheetId: string }) => worksheetId === 'requests')
  // A task can be opened from the other organization too, and filled in below.
  expect((await atHome(`GET ${tasks}/${task.id}`)).status).toBe(200)
  // The application itself is closed to them, and its people can be chosen all the same.
  const fields = { 'requests-deputy': ['priya'] }
  // The field takes a person of the organization that the task belongs to.
  expect((await atHome(`POST ${tasks}/${task.id}/filling`, { fields })).status).toBe(200)
})

it('counts and lists the people of a department with those below it, each once', async () => {
  const call = await demo.signIn('chikeung', 'harbour')
  const [root] = (await call(`GET ${tenant}/departments/tree`)).body.data as Department[]
  // This department has others below it, and its memberCount includes their people.
  const sales = root!.children.find(({ id }) => id === 'sales-team')!
  const { total, records } = (await call(`GET ${tenant}/users?departmentId=sales-team`)).body.data
  expect(total).toBe(sales.memberCount)
  // Somebody who works in several of these departments must not be listed twice.
  expect(new Set(records.map(({ id }: Member) => id)).size).toBe(total)
  // More people than in the largest department below it: the total isn't just taken from one of
  // them.
  expect(total).toBeGreaterThan(Math.max(...sales.children.map(({ memberCount }) => memberCount)))

  // Who works where in another organization is none of this one's business.
  const elsewhere = await demo.signIn('priya', 'bakery')
  // The department exists, but for a caller from another organization it is simply empty and no
  // error is raised.
  expect((await elsewhere(`GET ${tenant}/users?departmentId=sales-team`)).body.data.total).toBe(0)
})

it('gets new departments only from those who may add them, below one of its own', async () => {
  const add = async (person: string, organization: string, form: object) =>
    (await (await demo.signIn(person, organization))(`POST ${tenant}/departments`, form)).status
  // Chikeung has no right to add departments. The two refusals after this one are for the form,
  // hence 400 and not 403.
  expect(await add('chikeung', 'harbour', { name: 'Mine' })).toBe(403)
  // The parent has to belong to the same organization, and sales-team is part of another one.
  expect(await add('priya', 'bakery', { name: 'Ovens', parentId: 'sales-team' })).toBe(400)
  expect(await add('priya', 'bakery', { name: ' ' })).toBe(400)
  // An empty parentId counts as none given.
  expect(await add('priya', 'bakery', { name: 'Ovens', parentId: '' })).toBe(200)
})

it('adds a department once, however often the answer is lost', async () => {
  const call = await demo.signIn('grace', 'harbour')
  // Both calls carry the same key, by which the server knows the second for a repetition of the
  // first.
  const send = () => call(`POST ${tenant}/departments`, { name: 'Night shift' }, { 'idempotency-key': 'k1' })
  // The repetition succeeds as well, so a client can't tell the two answers apart by their status.
  for (const answer of [await send(), await send()]) expect(answer.status).toBe(200)
  const [root] = (await call(`GET ${tenant}/departments/tree`)).body.data
  expect(root.children.filter(({ name }: Department) => name === 'Night shift')).toHaveLength(1)
})

it('counts messages until they are read', async () => {
  const call = await demo.signIn('grace', 'harbour')
  const count = async () => (await call(`GET ${tenant}/messages/statistics`)).body.data.unReadCount
  // The page holds two messages, while total counts all that are unread and must agree with the
  // statistics.
  const { records, total } = (await call(`GET ${tenant}/messages?readFlag=false&page=1&size=2`)).body.data
  const colleague = await demo.signIn('budi', 'harbour')
  // Budi names a message of Grace's. Her count has to stay as it was.
  await colleague(`PUT ${tenant}/messages/read`, { ids: [records[0].id] })
  expect(await count()).toBe(total)
  // The same call by Grace herself takes one off.
  await call(`PUT ${tenant}/messages/read`, { ids: [records[0].id] })
  expect(await count()).toBe(total - 1)
  const read = (await call(`GET ${tenant}/messages?readFlag=true`)).body.data.records
  expect(read[0].id).toBe(records[0].id)
  // Marks the rest as read, although it is a GET.
  await call(`GET ${tenant}/messages/read_all`)
  expect(await count()).toBe(0)
})

it('registers no phone for somebody else', async () => {
  const call = await demo.signIn('grace', 'harbour')
  // The person in the path has to be the one who is signed in: Grace may register a phone for
  // herself and not for Budi.
  expect((await call(`POST ${tenant}/users/grace/phone-1`)).status).toBe(200)
  expect((await call(`POST ${tenant}/users/budi/phone-1`)).status).toBe(403)
})
