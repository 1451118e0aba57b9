/*
 * Tests applications and their groups through the API, as different people of the demo data would
 * use it. Every test gets a fresh demo, so what one creates or recycles can't disturb the next.
 * `signIn` takes a person and mostly an organization, and gives a `call` that sends requests as
 * that person and answers with status and body. The ids in the paths and expectations, such as
 * `orders` or `sales`, come from the demo data, so a change there can break tests here.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import type { Application, ApplicationGroup } from '../src/api/types/applications.ts'
import { seedDemo } from './demo/seed.ts'
import { startDemo } from './testClient.ts'

const base = '/worksheet/api/v1/t'
/**
 * Valid as it stands. Tests that expect a refusal spread it and spoil one field, so that nothing
 * else can be the cause. The empty `groupId` means no group.
 */
const form = {
  name: 'Stock count',
  description: '',
  groupId: '',
  icon: 'iconfont if-box',
  iconColor: '#01A4F5',
  teamId: 'harbour',
}

let demo: ReturnType<typeof startDemo>
beforeEach(() => {
  demo = startDemo()
})

const ids = (records: { id: string }[]) => records.map(({ id }) => id)

describe('rights', () => {
  // The three numbers are the statuses expected for creating an application, creating a group and
  // renaming one. The label of the person only shows in the test's name.
  it.each([
    ['grace', 'the owner', 200, 200, 200],
    ['budi', 'a manager', 200, 200, 200],
    ['xiaoming', 'a member with two codes', 200, 403, 200],
    ['chikeung', 'a plain member', 403, 403, 403],
    ['oscar', 'an external collaborator', 403, 403, 403],
    ['noah', 'a stranger', 403, 403, 403],
  ])('of %s, %s', async (person, _, createApplication, createGroup, renameGroup) => {
    const call = await demo.signIn(person, 'harbour')
    expect((await call(`POST ${base}/applications`, form)).status).toBe(createApplication)
    expect((await call(`POST ${base}/application_groups`, { name: 'Mine' })).status).toBe(createGroup)
    expect((await call(`PUT ${base}/application_groups/sales`, { name: 'Selling' })).status).toBe(renameGroup)
  })

  it('to create groups and rename them don’t lead to deleting them', async () => {
    const codes = JSON.stringify(['010201', '010202'])
    // Replaces the demo from beforeEach. seedDemo has to run first, because the update changes a
    // membership that it lays down. Afterwards these two codes are the only ones that the
    // membership holds.
    demo = startDemo({
      seed(platform) {
        seedDemo(platform)
        platform.db.run("UPDATE memberships SET operationCodes = ? WHERE userId = 'xiaoming'", [codes])
      },
    })
    const call = await demo.signIn('xiaoming', 'harbour')
    expect((await call(`POST ${base}/application_groups`, { name: 'Mine' })).status).toBe(200)
    expect((await call(`DELETE ${base}/application_groups/sales`, {})).status).toBe(403)
  })

  it('let members change only the applications they made', async () => {
    const call = await demo.signIn('xiaoming', 'harbour')
    const own = (await call(`POST ${base}/applications`, form)).body.data
    expect(own.applicationPermission).toMatchObject({ ownerFlag: true, adminFlag: true, systemFlag: false })
    expect(
      (await call(`PUT ${base}/applications/${own.id}`, { ...form, name: 'Count' })).body.data.name,
    ).toBe('Count')
    // `orders` was made by somebody else. The right to create applications doesn't help here: both
    // changing and recycling go through findOwnApplication.
    expect((await call(`PUT ${base}/applications/orders`, form)).status).toBe(403)
    expect((await call(`PUT ${base}/applications/orders/recycle`, {})).status).toBe(403)
  })

  it('show an external collaborator what they were let into, wherever they work', async () => {
    const call = await demo.signIn('oscar')
    // Oscar names an organization that he isn't signed in to, so readTeams looks up his membership
    // there and lets him in as an external collaborator.
    const { records } = (await call(`GET ${base}/applications?teamId=harbour`)).body.data
    expect(ids(records)).toEqual(['shipping', 'projects'])
    expect((await call(`GET ${base}/applications/projects`)).status).toBe(200)
    // An application that he wasn't let into answers 404, as if there were none, and not 403.
    expect((await call(`GET ${base}/applications/orders`)).status).toBe(404)
    const guest = await demo.signIn('oscar', 'harbour')
    expect(ids((await guest(`GET ${base}/application_groups`)).body.data.records)).toEqual(['warehouse'])

    // Grace owns harbour, but is signed in to bakery. Looking into another organization is only
    // for its external collaborators, so even she is refused.
    const member = await demo.signIn('grace', 'bakery')
    expect((await member(`GET ${base}/applications?teamId=harbour`)).status).toBe(403)
  })
})

it('creates an application once, however often the answer is lost', async () => {
  const call = await demo.signIn('grace', 'harbour')
  const send = (key: string) => call(`POST ${base}/applications`, form, { 'idempotency-key': key })
  // The requests run one after the other, so the second `k1` finds what the first has stored.
  const [first, again, other] = [await send('k1'), await send('k1'), await send('k2')]
  expect(again.body).toEqual(first.body)
  expect(other.body.data.id).not.toBe(first.body.data.id)
  const colleague = await demo.signIn('budi', 'harbour')
  // The same key from another user makes a new application, because creations are looked up by
  // user, path and key together.
  const theirs = await colleague(`POST ${base}/applications`, form, { 'idempotency-key': 'k1' })
  expect(theirs.body.data.id).not.toBe(first.body.data.id)
})

it('copies an application only for those who may create some where it belongs', async () => {
  // Priya runs teams of her own, but may create nothing here.
  const call = await demo.signIn('priya', 'archive')
  expect((await call(`POST ${base}/applications/orders/copy`, {})).status).toBe(403)
})

it('copies what is hidden only for those who see it in the original', async () => {
  // Copies `orders` as the given person and returns the section named Archive from the copy, or
  // undefined if it wasn't copied. The person who made the copy also reads it, so a hidden section
  // can't be missing merely because somebody else is looking.
  const copied = async (person: 'grace' | 'xiaoming') => {
    const call = await demo.signIn(person, 'harbour')
    const { id } = (await call(`POST ${base}/applications/orders/copy`, {})).body.data
    const { records } = (await call(`GET ${base}/applications/${id}/sections`)).body.data
    return records.find(({ name }: { name: string }) => name === 'Archive')
  }
  expect(await copied('xiaoming')).toBeUndefined()
  expect(await copied('grace')).toMatchObject({
    hideFlag: true,
    worksheets: [{ name: 'Prices of last year', hideFlag: true }],
  })
})

it('finds 250 applications on three pages, none twice', async () => {
  const call = await demo.signIn('priya', 'archive')
  const found: string[] = []
  for (const page of [1, 2, 3]) {
    const { records, total } = (await call(`GET ${base}/applications?page=${page}&size=100&search=LEDGER`))
      .body.data
    // The total counts all matches and not those of the page: the pages hold 100, 100 and 50
    // records, and each says 250.
    expect(total).toBe(250)
    found.push(...ids(records))
  }
  // A set drops duplicates, so 250 here means that no application came twice and none was skipped
  // between pages.
  expect(new Set(found).size).toBe(250)
  // `%25` arrives as a plain `%`. It finds nothing because the search uses `instr`; as a LIKE
  // pattern it would match every name.
  expect((await call(`GET ${base}/applications?search=%25`)).body.data.total).toBe(0)
})

it('lists the application opened last first, and shows it as new only once', async () => {
  const call = await demo.signIn('grace', 'harbour')
  expect((await call(`GET ${base}/applications/news`)).body.data.newFlag).toBe(true)
  expect((await call(`GET ${base}/applications/news`)).body.data.newFlag).toBe(false)
  await call(`GET ${base}/applications/customers`)
  const recent = (await call(`GET ${base}/applications/get_recently_accessed?page=1&size=3`)).body.data
  // `news` was opened twice but is listed once, since opening again replaces its row. `orders` is
  // third without being opened here, so the demo data must have it as opened.
  expect(ids(recent)).toEqual(['customers', 'news', 'orders'])
})

it('forgets a recycled application in every list', async () => {
  const call = await demo.signIn('grace', 'harbour')
  // Tells for each of the four lists, in the order of the paths, whether `stock` is in it.
  const everywhere = async () => {
    const [all, starred, recent, groups] = await Promise.all(
      ['applications', 'star_applications', 'applications/get_recently_accessed', 'application_groups'].map(
        async (path) => (await call(`GET ${base}/${path}`)).body.data,
      ),
    )
    const grouped = groups.records.flatMap((group: ApplicationGroup) => group.applicationIds)
    return [ids(all.records), ids(starred), ids(recent), grouped].map((list) => list.includes('stock'))
  }
  // Without this check the second one would prove little: a list that never held `stock` would
  // pass it too.
  expect(await everywhere()).toEqual([true, true, true, true])
  await call(`PUT ${base}/applications/stock/recycle`, {})
  expect(await everywhere()).toEqual([false, false, false, false])
})

it('keeps the applications of a deleted group', async () => {
  const call = await demo.signIn('grace', 'harbour')
  const group = (await call(`POST ${base}/application_groups`, { name: 'New' })).body.data
  expect(group).toMatchObject({ type: 'USER', applicationIds: [] })
  // A name that a group already has is refused.
  expect((await call(`POST ${base}/application_groups`, { name: 'New' })).status).toBe(400)
  const created = (await call(`POST ${base}/applications`, { ...form, groupId: group.id })).body.data
  const groups = (await call(`GET ${base}/application_groups`)).body.data.records
  // A new group stands at the end of the list.
  expect(groups.at(-1).applicationIds).toEqual([created.id])

  await call(`DELETE ${base}/application_groups/${group.id}`, {})
  const all: Application[] = (await call(`GET ${base}/applications`)).body.data.records
  expect(ids(all)).toContain(created.id)
})

it('takes icons and colours only in their own form', async () => {
  const call = await demo.signIn('grace', 'harbour')
  // One fault at a time: a quote that would break out of an attribute, a colour with more CSS
  // behind it, and a name of 51 characters where 50 are allowed.
  for (const look of [
    { icon: 'if-box" onclick="x' },
    { iconColor: 'red; background: url(x)' },
    { name: 'x'.repeat(51) },
  ]) {
    expect((await call(`POST ${base}/applications`, { ...form, ...look })).status).toBe(400)
  }
})
