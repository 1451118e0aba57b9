import { isType } from '../../../src/core/fields/isType.ts'
import type { Component, SelectOption } from '../../../src/core/fields/types.ts'
import { colourForm } from '../../base/look.ts'

const longestLabel = 100

/**
 * Words that a user typed into a dropdown arrive as options. They join the field's own, where the field allows it.
 * True when the field has changed by that.
 */
export function takeNewOptions(component: Component, value: unknown): boolean {
  if (!isType(component, 'SINGLE_SELECT', 'MULTIPLE_SELECT')) return false
  const { addOption, present, options: known = [] } = component.extra ?? {}
  if (!addOption || present !== 'DROPDOWN') return false
  const added = readOptions(value, known)
  component.extra = { ...component.extra, options: [...known, ...added] }
  return added.length > 0
}

function readOptions(value: unknown, options: readonly SelectOption[]): SelectOption[] {
  const known = new Set(options.map(({ key }) => key))
  const entries = (Array.isArray(value) ? value : []) as Partial<SelectOption>[]
  return entries.flatMap((entry) => {
    if (typeof entry?.key !== 'string' || typeof entry.value !== 'string' || known.has(entry.key)) return []
    const { key, value, position, color } = entry
    return {
      key,
      value: value.slice(0, longestLabel),
      position: Number(position) || known.size + 1,
      color: colourForm.test(color ?? '') ? color : '',
      defaultFlag: false,
      deletedFlag: false,
    }
  })
}
