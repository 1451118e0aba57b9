/*
 * Checks against the demo server that two changes to different fields of one thing both last. The
 * real API classes are used, but their request client is replaced by one that passes each call to
 * a signed-in demo user. Each row brings its own way to change and to read, and one test body
 * serves them all.
 */
import { omit } from 'es-toolkit'
import { beforeAll, expect, it, vi } from 'vitest'
import { startDemo } from '../../server/testClient'
import { ApplicationApi } from './ApplicationApi'
import { OrganizationApi } from './OrganizationApi'
import { wholeList } from './service'
import { WorksheetApi } from './WorksheetApi'

/**
 * Hoisted so that the mock below can refer to it. The call itself is set in beforeAll, before any
 * request reads it.
 */
const server = vi.hoisted(() => ({ call: undefined as unknown as Call }))
type Call = Awaited<ReturnType<ReturnType<typeof startDemo>['signIn']>>

vi.mock('./client/publicRequest', () => ({}))
vi.mock('./client/apiRequest', () => {
  // Without a query the address just ends in "?".
  const get = async (url: string, query?: Record<string, string>) =>
    (await server.call(`GET ${url}?${new URLSearchParams(query)}`)).body
  const put = async (url: string, body: object) => (await server.call(`PUT ${url}`, body)).body
  return { apiRequest: { get, getPage: get, put } }
})

beforeAll(async () => {
  server.call = await startDemo().signIn('grace', 'harbour')
})

const teams = OrganizationApi.getInstance()
const apps = ApplicationApi.getInstance()
const worksheets = WorksheetApi.getInstance()

// Reading picks some entries by their position, so these rows depend on the order of the demo
// data. The application's modification fields are left out, since they may differ after a change.
it.each([
  [
    'a team',
    (changes: object) => teams.update('harbour', changes),
    async () => (await teams.get()).data.records[0],
    [{ name: 'Harbour & Sons' }, { scale: 'MORE_THAN_500' }],
  ],
  [
    'an application',
    (changes: object) => apps.update('orders', changes),
    async () => ({
      ...omit((await apps.find('orders')).data, ['lastModifiedAt', 'lastModifiedBy']),
      groups: (await apps.getApplicationGroups(wholeList)).data.records,
    }),
    [{ name: 'Sales' }, { iconColor: '#01A4F5' }],
  ],
  [
    'a section',
    (changes: object) => apps.updateSection('orders', 'orders-warehouse', changes),
    async () => (await apps.getSections('orders')).data.records[1],
    [{ name: 'Stock' }, { hideFlag: true }],
  ],
  [
    'a hidden worksheet',
    (changes: object) => worksheets.update('orders', 'oldPrices', changes),
    async () => (await worksheets.getSections('orders')).data.records.at(-1)!.worksheets[0],
    [{ name: 'Goods' }, { icon: 'iconfont if-chouti' }],
  ],
] as const)('two people change %s, and nothing of it gets lost', async (_, change, read, [mine, theirs]) => {
  // The second change carries nothing of the first, so a name put back to its old value would show
  // up here.
  const before = await read()
  await change(mine)
  await change(theirs)
  expect(await read()).toEqual({ ...before, ...mine, ...theirs })
})
