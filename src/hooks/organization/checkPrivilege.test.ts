/*
 * Runs one table of privileges through `checkPrivilege`: owners and managers pass whatever codes
 * are asked for, members and custom roles need a matching one, and a missing or unfamiliar type is
 * refused even with codes.
 */
import { expect, it } from 'vitest'
import type { Privilege } from '@/api/types/organizations'
import { checkPrivilege, operationCodes } from './checkPrivilege'

const { createApplication, createGroup } = operationCodes

// No codes at all still passes an owner, but not a member: `some` over an empty list is false.
it.each<[Partial<Privilege> | undefined, string[], boolean]>([
  [undefined, createApplication, false],
  [{}, createApplication, false],
  [{ type: 'OWNER' }, [], true],
  [{ type: 'MANAGER', operationCodes: [] }, createApplication, true],
  [{ type: 'CUSTOM', operationCodes: ['010101'] }, createApplication, true],
  [{ type: 'CUSTOM', operationCodes: ['010101'] }, createGroup, false],
  [{ type: 'MEMBER', operationCodes: ['010101'] }, [], false],
  [{ type: 'MEMBER' }, createApplication, false],
  [{ type: 'GUEST' as never, operationCodes: ['010101'] }, createApplication, false],
])('the privilege %j allows one of %j: %s', (privilege, codes, allowed) => {
  expect(checkPrivilege({ privilege: privilege as Privilege }, codes)).toBe(allowed)
})
