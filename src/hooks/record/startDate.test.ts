/*
 * Runs pairs of field and role through findOpenDate against one worksheet, to check which fields
 * of a new record may take a calendar day.
 */
import { expect, it } from 'vitest'
import type { Component } from '@/core/fields'
import { findOpenDate } from './startDate'

const components: Component[] = [
  { id: 'from', type: 'DATE' },
  { id: 'locked', type: 'DATE', editable: false },
  { id: 'due', type: 'FORMULA' },
  { id: 'createdAt', type: 'DATE', systemFlag: true },
]
/**
 * Reading and editing are allowed here but creating isn't, which closes "from" to CUSTOM and not
 * to OWNER.
 */
const limits = { componentId: 'from', readFlag: true, createFlag: false, editFlag: true }
const worksheetPermission = {
  createFlag: true,
  readLogFlag: true,
  shareFlag: true,
  componentPermissions: [limits],
}

it.each([
  ['from', 'OWNER', true],
  ['from', 'CUSTOM', false],
  ['locked', 'OWNER', false],
  ['due', 'OWNER', false],
  ['createdAt', 'OWNER', false],
])('a new record can begin on a day of "%s" as %s: %s', (id, role, expected) => {
  expect(findOpenDate({ components, worksheetPermission }, role, id) !== undefined).toBe(expected)
})
