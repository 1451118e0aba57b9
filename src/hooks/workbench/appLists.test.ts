// @vitest-environment happy-dom
import { createApp, effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { provideSession } from '@/api/client/session'
import type { Organization } from '@/api/types/organizations'
import { routes, tabBarItems } from '@/pages/routes'
import { openPage, pageAddress, relaunch, type HttpRequest } from '@/platform'
import { registerPages } from '@/platform/start'
import { loginState } from '@/session/loginState'
import { stores } from '@/stores'
import { useOwnersStore } from '@/stores/owners'
import { useTenantStore } from '@/stores/tenant'
import { useApprovalList } from '../approval/useApprovalList'
import { loadAppList } from './appLists'

/**
 * Hoisted because vi.mock moves its factory above the imports. Both tests share it, so the second
 * empties it before it counts.
 */
const asked = vi.hoisted(() => [] as (string | undefined)[])

vi.mock('@/platform/device/http', () => ({
  sendRequest: async ({ header }: HttpRequest) => {
    asked.push(header?.['x-tenant-id'])
    return { statusCode: 200, data: { code: 200, data: { records: [], total: 0 } } }
  },
}))

// Each of the four loaders sends one request, which leaves two of the six for useApprovalList.
it('the lists of the Workbench and of tasks keep to their organization while an application of another one is open', async () => {
  createApp({}).use(stores)
  registerPages({ routes, home: () => '/', tabs: tabBarItems, views: {} })
  provideSession(loginState)
  useTenantStore().setTenantInfo({ id: 'own', name: 'Own' })
  useOwnersStore().remember([{ id: 'theirs', teamId: 'helped' }])
  relaunch('/pages/workbench/home/index')
  openPage(pageAddress('/pages/worksheets/index', { appId: 'theirs' }))

  // Only the headers matter here, so a loader that rejects must not end the test.
  await Promise.allSettled([
    loadAppList.star(),
    loadAppList.app(),
    loadAppList.recently(),
    loadAppList.group(),
  ])
  effectScope().run(() => useApprovalList())
  // Nothing awaits the requests of the approval list, hence the polling.
  await vi.waitFor(() => expect(asked).toEqual(Array(6).fill('own')))
})

it('an organization that the user no longer helps from outside is not asked for its applications', async () => {
  const helped = { id: 'helped', name: 'Helped', memberType: 'OUTSOURCING' } as Organization
  // The order counts: outsourcingGroup chooses the organization that outsourcingApp then asks for,
  // and sends nothing itself. One helped organization thus gives one request.
  const showOutside = async () => {
    asked.length = 0
    await loadAppList.outsourcingGroup()
    await loadAppList.outsourcingApp()
    return asked.length
  }
  useTenantStore().tenants = [helped]
  expect(await showOutside()).toBe(1)
  // The first round left 'helped' chosen. With no tenants the choice becomes '', and
  // outsourcingApp returns before it asks.
  useTenantStore().tenants = []
  expect(await showOutside()).toBe(0)
})
