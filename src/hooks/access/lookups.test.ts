// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { RequestFailure } from '@/api/client/requestFailure'
import type { DefaultValueSource } from '@/core/defaults'
import { lookUp } from './lookups'
import { createMemberSource } from './memberSource'

/**
 * vi.mock is moved above the imports, so the mock its factory uses has to be hoisted as well.
 */
const get = vi.hoisted(() => vi.fn())
// One mock stands behind all three methods, so it doesn't matter which of them an API class calls.
vi.mock('@/api/client/apiRequest', () => ({ apiRequest: { get, getPage: get, getList: get } }))

it.each([
  [400, 'nothing found'],
  [403, 'nothing found'],
  [404, 'nothing found'],
  [401, 'asked again'],
  [408, 'asked again'],
  [429, 'asked again'],
  [500, 'asked again'],
])('a lookup that ends with %i counts as %s', async (status, expected) => {
  // lookUp turns a final refusal into undefined and throws other failures again, so the two
  // branches below tell them apart.
  const answer = lookUp(Promise.reject(new RequestFailure(status, {})))
  expect(await answer.then(() => 'nothing found').catch(() => 'asked again')).toBe(expected)
})

it.each([
  ['records', ({ findRecords }: DefaultValueSource) => findRecords('orders', [], 1)],
  ['fields', ({ findComponents }: DefaultValueSource) => findComponents('orders')],
  ['a colleague', ({ findDepartments }: DefaultValueSource) => findDepartments('budi')],
  ['departments', ({ getDepartmentTree }: DefaultValueSource) => getDepartmentTree()],
])('whoever fills in a form isn’t told that they are refused %s', async (_, ask) => {
  // createMemberSource reads the user store at once, which needs an active Pinia.
  setActivePinia(createPinia())
  get.mockRejectedValueOnce(new RequestFailure(403, {}))
  await ask(createMemberSource())
  // Reaching this line shows that the refusal didn't reject. The request's third argument must
  // also list 403 among the statuses that aren't shown.
  expect(get.mock.lastCall?.[2]?.ownWords).toContain(403)
})
