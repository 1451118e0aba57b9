import { isType } from '../../../src/core/fields/isType.ts'
import { findOption } from '../../../src/core/fields/options.ts'
import type { Component, SelectOption } from '../../../src/core/fields/types.ts'
import { colourForm } from '../../base/look.ts'

const longestLabel = 100

/**
 * Words that a user typed into a dropdown arrive as options. They join the field's own, where the field allows it. Somebody
 * else may have typed the same words before: then that option is meant. Gives the value with the options that the field has.
 */
export function takeNewOptions(component: Component, value: unknown): { value: unknown; hasNew: boolean } {
  const extra = isType(component, 'SINGLE_SELECT', 'MULTIPLE_SELECT') ? component.extra : undefined
  if (!extra?.addOption || extra.present !== 'DROPDOWN' || !Array.isArray(value)) {
    return { value, hasNew: false }
  }
  const known = extra.options ?? []
  const options = [...known]
  const chosen = value.map((entry: unknown) => {
    const option = readOption(entry, options.length + 1)
    if (!option || options.some(({ key }) => key === option.key)) return entry
    const same = findOption(options, option.value)
    if (!same) options.push(option)
    return (same ?? option).key
  })
  const hasNew = options.length > known.length
  if (hasNew) component.extra = { ...extra, options }
  return { value: [...new Set(chosen)], hasNew }
}

function readOption(entry: unknown, place: number): SelectOption | undefined {
  const { key, value, position, color } = (entry ?? {}) as Partial<SelectOption>
  if (typeof key !== 'string' || typeof value !== 'string' || !value.trim()) return undefined
  return {
    key,
    value: value.trim().slice(0, longestLabel),
    position: Number(position) || place,
    color: colourForm.test(color ?? '') ? color : '',
    defaultFlag: false,
    deletedFlag: false,
  }
}
