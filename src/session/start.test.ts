// @vitest-environment happy-dom
import { createApp } from 'vue'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { RequestFailure } from '@/api/client/requestFailure'
import type { Organization } from '@/api/types/organizations'
import type { HttpAnswer, HttpRequest, PageAddress } from '@/platform'
import { goBack, openPage, pageAddress, relaunch, storage, topPage, windowStorage } from '@/platform'
import { tabBarState } from '@/platform/chrome/tabBar'
import { registerPages } from '@/platform/start'
import { stores } from '@/stores'
import { useConfigStore } from '@/stores/config'
import { useOwnersStore } from '@/stores/owners'
import { useTenantStore } from '@/stores/tenant'
import { getTokenFromStorage, loginState, saveToken } from './loginState'
import { routes, tabBarItems } from '@/pages/routes'
import {
  getRuntimeConfig,
  hasSiteUrl,
  setRuntimeConfig,
  setSiteUrl,
  titleOfSite,
} from '../config/siteConfiguration'
import { checkLoginAndRoute, findHome, openFirstPage } from './start'

/**
 * `vi.mock` is moved above the imports, so what its factory refers to is created up there too. The
 * mocked `sendRequest` reads `replies` at the time of a request, so tests may change them midway.
 */
const server = vi.hoisted(() => ({ replies: {} as Record<string, unknown> }))

vi.mock('@/platform/device/http', () => ({
  sendRequest: async ({ url }: HttpRequest): Promise<HttpAnswer> => {
    // A reply is found by the end of the URL, whatever the host; where two keys fit, the one added
    // first wins. Without a fit the answer carries only an error message, like a failed request.
    const path = Object.keys(server.replies).find((end) => url.endsWith(end))
    return path ? { statusCode: 200, data: server.replies[path] } : { errMsg: 'request:fail' }
  },
}))

const site = { endpoint: { default: 'https://main.example/', auth: 'https://auth.example' } }
const list = (records: unknown[]) => ({ code: 200, data: { records, total: records.length } })
const shown = () => topPage.value?.address

interface Case {
  organizations?: unknown[]
  invitations?: unknown[]
  tenantId?: string
}

// The tests look at the stack of pages and draw nothing, so no views are registered. The app is
// never mounted; installing `stores` in it lets the tests use them outside a component.
registerPages({ routes, home: findHome, tabs: tabBarItems, views: {} })
createApp({}).use(stores)

// The stack of pages isn't reset: the last page of one test is still open in the next, which has
// to open its own before it reads `shown()`.
beforeEach(() => {
  storage.clear()
  windowStorage.clear()
  server.replies = { '/site-config.json': site }
  useConfigStore().$reset()
  useTenantStore().$reset()
  history.replaceState(null, '', '/')
})

describe('the first page', () => {
  it.each([
    ['/', false, '/pages/auth/login/password/index'],
    ['/', true, '/pages/launch/index'],
    ['/pages/settings/about/index', false, '/pages/auth/login/password/index'],
    ['/pages/share/form/index?shareId=1', false, '/pages/share/form/index?shareId=1'],
    ['/pages/share/form/index?shareId=1', true, '/pages/share/form/index?shareId=1'],
    ['/pages/settings/about/index', true, '/pages/settings/about/index'],
    ['/pages/auth/login/password/index', true, '/pages/launch/index'],
  ])('at %s, signed in: %s, is %s', async (address, isSignedIn, page) => {
    // With nothing in the tenant store, `getTenantId` falls back to the `tenantId` in the storage.
    if (isSignedIn) {
      saveToken({ accessToken: 'a', refreshToken: 'b' })
      storage.set('tenantId', '1')
    }
    history.replaceState(null, '', address)
    await openFirstPage()
    expect(shown()).toBe(page)
  })

  it('asks for the site address when its configuration cannot be loaded, but not when it is known', async () => {
    setSiteUrl('https://site.example/')
    // Text in place of the configuration, under status 200. The second half keeps this reply, so
    // the sign-in page opens there on the strength of what `setRuntimeConfig` has put in place.
    server.replies = { '/site-config.json': '<html>' }
    await openFirstPage()
    expect(shown()).toBe('/pages/settings/system/site-setting?showBackAction=0')

    setRuntimeConfig(site)
    await openFirstPage()
    expect([shown(), getRuntimeConfig('endpoint.default')]).toEqual([
      '/pages/auth/login/password/index',
      'https://main.example',
    ])
  })
})

it('starts with the configuration of the last run and follows a site that has changed', async () => {
  setRuntimeConfig({ endpoint: { default: 'https://former.example', auth: 'https://former.example' } })
  await openFirstPage()
  // The new configuration may arrive after the first page is open, so the check is repeated until
  // it holds.
  await vi.waitFor(() => expect(getRuntimeConfig('endpoint.default')).toBe('https://main.example'))
})

// Each expected pair is the title for 'id', then for 'zh-cn'. In the last row 'id' is empty and
// there is no default, which leaves the built-in name, while 'zh-cn' finds 'zh-CN' in spite of the
// case.
it.each([
  [undefined, ['Tavly VIRU', 'Tavly VIRU']],
  [{ default: 'Harbour' }, ['Harbour', 'Harbour']],
  [{ 'zh-CN': '港湾', id: '' }, ['Tavly VIRU', '港湾']],
])('is called as the site says, else as it was built (%o)', (siteTitle, titles) => {
  setRuntimeConfig({ ...site, siteTitle })
  expect([titleOfSite('id'), titleOfSite('zh-cn')]).toEqual(titles)
})

it('a window that comes back to its organization after a reload says how many messages wait there', async () => {
  saveToken({ accessToken: 'a', refreshToken: 'b' })
  const own = { id: 'own', name: 'Own', memberType: 'PERMANENT' } as Organization
  const other = { ...own, id: 'other' }
  useTenantStore().$patch({ tenants: [own, other], tenantId: 'other' })
  // Stands for what this window kept through the reload. It names 'own' while the store names
  // 'other', as if that had been chosen in another window.
  windowStorage.set('tenantId', 'own')
  server.replies['/messages/statistics'] = { code: 200, data: { unReadCount: 9 } }
  history.replaceState(null, '', '/pages/settings/home/index')
  await openFirstPage()
  await vi.waitFor(() => expect(tabBarState.items[0]?.badge).toBe('9'))
})

it('requests name the organization of what is open, page by page', () => {
  useTenantStore().setTenantInfo({ id: 'own', name: 'Own' })
  useOwnersStore().remember([
    { id: 'a', teamId: 'one' },
    { id: 'b', teamId: 'two' },
  ])
  const named: string[] = []
  const note = () => named.push(loginState.tenantId())
  const open = (appId: string) => openPage(pageAddress('/pages/worksheets/index', { appId }))

  relaunch('/pages/workbench/home/index')
  note()
  open('a')
  openPage('/pages/search/index')
  // The search page has no `appId`, so the nearest page below that has one decides: 'a', owned by
  // 'one'.
  note()
  open('b')
  note()
  // No owner is known for this id. That gives the user's own organization, and not 'two' from the
  // page below.
  open('unknown')
  note()
  // Closes 'unknown' and 'b', which leaves the search above 'a' and gives 'one' again. Going back
  // two more closes these as well, and the Workbench gives 'own'.
  goBack(2)
  note()
  goBack(2)
  note()
  expect(named).toEqual(['own', 'one', 'two', 'own', 'one', 'own'])
})

describe('after the start and after signing in', () => {
  const one = { id: '1', name: 'One', memberType: 'PERMANENT' }

  it.each<[string, Case, string]>([
    [
      'a member with an organization chosen',
      { organizations: [one], tenantId: '1' },
      '/pages/workbench/home/index',
    ],
    ['a member without one chosen', { organizations: [one] }, '/pages/organization/list/index'],
    [
      'somebody with external memberships only',
      { organizations: [{ ...one, memberType: 'OUTSOURCING' }] },
      '/pages/workbench/home/index',
    ],
    ['somebody who was invited', { invitations: [{}] }, '/pages/organization/invited/index'],
    ['somebody new', {}, '/pages/auth/set-name/index'],
  ])('%s', async (_, { organizations = [], invitations = [], tenantId = '' }, page) => {
    saveToken({ access_token: 'a', refresh_token: 'b', token_type: '', expires_in: 1, scope: '' })
    storage.set('tenantId', tenantId)
    server.replies = { '/organizations': list(organizations), '/member_invites': list(invitations) }
    await checkLoginAndRoute()
    expect(shown()).toBe(page)
  })

  it.each([
    ['/pages/worksheets/index?appId=a', '/pages/worksheets/index?appId=a'],
    ['/pages/share/view/index?appId=a', '/pages/share/view/index?appId=a'],
    // Neither the tabs nor the steps on the way in are opened on top of the Workbench.
    ['/pages/message/home/index', '/pages/workbench/home/index'],
    ['/pages/organization/list/index', '/pages/workbench/home/index'],
    ['/pages/settings/general/bind-email', '/pages/workbench/home/index'],
  ])('%s, followed without a valid sign-in, leads to %s', async (address, page) => {
    const signIn = async () => {
      saveToken({ accessToken: 'a', refreshToken: 'b' })
      storage.set('tenantId', '1')
      server.replies['/organizations'] = list([one])
      await checkLoginAndRoute()
    }
    history.replaceState(null, '', address)
    await openFirstPage()
    expect(shown()).toBe('/pages/auth/login/password/index')
    await signIn()
    expect(shown()).toBe(page)

    // Here the page is already open when the session ends: `logout` hands its address to
    // `awaitPage` before the sign-in page replaces it. Above, the address came from the browser's
    // location.
    relaunch(address as PageAddress)
    loginState.logout()
    await signIn()
    expect(shown()).toBe(page)
  })

  it('somebody new, who has followed a link, begins on the Workbench of their first team', async () => {
    saveToken({ accessToken: 'a', refreshToken: 'b' })
    history.replaceState(null, '', '/pages/worksheets/index?appId=a')
    await openFirstPage()
    server.replies = { '/organizations': list([]), '/member_invites': list([]) }
    // Without a team or an invitation this leads to the steps for somebody new. The link is given
    // up on the way, so the second check, now with a team, doesn't open it.
    await checkLoginAndRoute()

    storage.set('tenantId', '1')
    server.replies['/organizations'] = list([one])
    await checkLoginAndRoute()
    expect(shown()).toBe('/pages/workbench/home/index')
  })

  it('signed out, a private site without an address asks for it first', async () => {
    setRuntimeConfig({ ...site, deployment: { private: true } })
    await checkLoginAndRoute()
    expect(shown()).toBe('/pages/settings/system/site-setting?showBackAction=0')
    setSiteUrl('https://site.example')
    expect(hasSiteUrl()).toBe(true)
    await checkLoginAndRoute()
    expect(shown()).toBe('/pages/auth/login/password/index')
  })

  it('stays where it is while the server is out of reach', async () => {
    saveToken({ accessToken: 'a', refreshToken: 'b' })
    await openFirstPage()
    // From here on requests fail. The check has to reject and not take this for an empty list of
    // organizations, which would send a member to the steps for somebody new.
    server.replies = {}
    await expect(checkLoginAndRoute()).rejects.toBeInstanceOf(RequestFailure)
    expect(shown()).toBe('/pages/launch/index')
  })
})

it('reads a token that was stored as text, and never logs one that it cannot read', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  useConfigStore().tokenRes = '{"accessToken":"a","refreshToken":"b"}'
  expect(getTokenFromStorage()?.accessToken).toBe('a')
  // The closing brace is missing, so `JSON.parse` throws and `parseToken` returns null. The
  // message of such an error may quote the text, so the log gets a fixed message without it.
  useConfigStore().tokenRes = '{"accessToken":"secret"'
  expect(getTokenFromStorage()).toBeNull()
  expect(JSON.stringify(log.mock.calls)).not.toContain('secret')
})
