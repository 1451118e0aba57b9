// @vitest-environment happy-dom
import { createApp, nextTick } from 'vue'
import { createPinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { HttpAnswer, HttpRequest } from '@/platform'
import { storage, topPage } from '@/platform'
import { tabBarState } from '@/platform/chrome/tabBar'
import { homeAddress } from '@/config/addresses'
import { routes, tabBarItems } from '@/pages/routes'
import { registerPages } from '@/platform/start'
import { useMessageStore } from './message'
import { persistence } from './persistence'
import { useTenantStore } from './tenant'
import { useUserStore } from './user'
import { useWorkbenchStore } from './workbench'

/**
 * vi.mock is moved above the imports, so what its functions use is hoisted along with it. `reply`
 * and `line` are not reset between tests: each test sets the reply that it needs.
 */
const server = vi.hoisted(() => ({
  reply: undefined as unknown,
  switches: [] as unknown[],
  /** Holds answers back. */
  line: Promise.resolve(),
}))

vi.mock('@/platform/device/http', () => ({
  sendRequest: async ({ url, data }: HttpRequest): Promise<HttpAnswer> => {
    // Noted before the first await, because the store sends the switch without waiting for it.
    if (url.endsWith('/switch')) server.switches.push(data)
    // Built before the wait, so a held-back answer keeps the reply that was set when the request
    // went out.
    const answer = { statusCode: 200, data: { code: 200, data: server.reply } }
    await server.line
    return answer
  },
}))

/**
 * Pinia holds its plugins back until an app installs it. Only the memory of the stores is new:
 * storage stays, and so does what the store modules keep outside their state.
 */
const restart = () => createApp({}).use(createPinia().use(persistence))

beforeEach(() => {
  storage.clear()
  server.switches = []
  registerPages({ routes, home: () => homeAddress, tabs: tabBarItems, views: {} })
  restart()
})

describe('the organization at the start', () => {
  const inside = (id: string) => ({ id, name: id, memberType: 'PERMANENT' })
  const outside = (id: string) => ({ id, name: id, memberType: 'OUTSOURCING' })

  // For example, 'x' is stored but is a membership from outside, so the first PERMANENT one, 'a',
  // wins. Where 'gone' matches nothing and nobody is PERMANENT, the first record 'x' is taken and
  // the Message tab hides.
  it.each([
    { stored: 'b', records: [inside('a'), inside('b')], current: 'b', hidden: false },
    { stored: 'x', records: [outside('x'), inside('a'), inside('b')], current: 'a', hidden: false },
    { stored: 'gone', records: [outside('x'), inside('a')], current: 'a', hidden: false },
    { stored: 'gone', records: [outside('x'), outside('y')], current: 'x', hidden: true },
    { stored: 'x', records: [outside('x')], current: 'x', hidden: true },
    { stored: '', records: [inside('a')], current: undefined, hidden: false },
  ])('$stored of $records is $current', async ({ stored, records, current, hidden }) => {
    storage.set('tenantId', stored)
    server.reply = { records, total: records.length }
    expect(await useTenantStore().initDefaultTenant()).toMatchObject(records)
    expect(useTenantStore().tenantInfo.id).toBe(current)
    expect(storage.get('tenantId')).toBe(current ?? stored)
    expect(server.switches).toEqual(current ? [{ organizationId: current }] : [])
    expect(tabBarState.items[0]?.hidden).toBe(hidden)
  })

  it('is missing: the organization list opens', async () => {
    server.reply = { records: [], total: 0 }
    expect(await useTenantStore().initDefaultTenant()).toBe(false)
    expect(topPage.value?.address).toBe('/pages/organization/list/index')
  })
})

it('drops late answers about the organization that the user has left', async () => {
  const tenant = useTenantStore()
  tenant.setTenantInfo({ id: 'a', name: 'a' })
  let answer = () => {}
  server.line = new Promise((resolve) => (answer = resolve))
  // One body answers all three requests; each store reads only its own fields.
  server.reply = {
    records: [{ id: 'a', name: 'a', memberType: 'PERMANENT' }],
    unReadCount: 12,
    waitingProcessed: 3,
  }
  // All three go out while 'a' is current and wait at `server.line`.
  const late = [
    tenant.initDefaultTenant(),
    useMessageStore().getMessagesStatistic(),
    useWorkbenchStore().countWaiting(),
  ]
  // The different id is what outdates the three requests; setting 'a' again would leave them
  // valid.
  tenant.setTenantInfo({ id: 'new', name: 'new' })
  answer()
  await Promise.all(late)

  // Had the late list counted, 'new' would be missing from it and the PERMANENT 'a' would have
  // become current again.
  expect(tenant.tenantName).toBe('new')
  expect(tabBarState.items[0]?.badge).toBe('')
  expect(useWorkbenchStore().isCounted).toBe(false)
})

it('shows unread messages on the Message tab and takes over the language of the account', async () => {
  server.reply = { unReadCount: 12, unReadNotifyCount: 5, unReadWorkflowCount: 7 }
  await useMessageStore().getMessagesStatistic()
  expect(tabBarState.items[0]?.badge).toBe('12')
  // Zero has to clear the badge, not show as "0".
  server.reply = { unReadCount: 0, unReadNotifyCount: 0, unReadWorkflowCount: 0 }
  await useMessageStore().getMessagesStatistic()
  expect(tabBarState.items[0]?.badge).toBe('')

  server.reply = { id: '1', languageType: 'ZH-HK' }
  await useUserStore().getMe()
  expect(storage.get('locale')).toBe('zh-hk')
})

it('keeps the stores over a restart and starts with whatever storage holds', async () => {
  useWorkbenchStore().setWaitingProcessed(3)
  // The plugin writes to storage when Vue runs its watchers, so an immediate restart would read
  // the state from before the change.
  await nextTick()
  restart()
  expect(useWorkbenchStore().waitingProcessed).toBe(3)

  for (const garbage of [
    '{"waitingProcessed"',
    'null',
    '7',
    '[1]',
    '{"waitingProcessed":"x","applications":{"app":null,"star":[null,{"id":"1"}]},"loading":[],"tabActName":null}',
  ]) {
    storage.set('store.workbench', garbage)
    restart()
    // A store reads storage when it is first used after the restart, so this is where the garbage
    // comes in.
    const store = useWorkbenchStore()
    expect(store.waitingProcessed).toBe(0)
    expect(store.applications).toMatchObject({ app: [], group: [] })
    // A list in place of `loading` and null in place of `tabActName` are dropped whole for their
    // defaults.
    expect([store.loading.app, store.tabActName.group, store.currentAppInfo]).toEqual([true, 'app', null])
  }
  // The last garbage is still loaded: its `star` list loses the null and keeps the one plain
  // object.
  expect(useWorkbenchStore().applications.star).toEqual([{ id: '1' }])
})
