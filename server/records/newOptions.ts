import type { Component, SelectOption } from '../../src/core/fields/types.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'

const longestLabel = 100

/**
 * Words that a user typed into a dropdown arrive as options. They join the field's own, where the field allows it.
 * True when the worksheet has changed by that.
 */
export function takeNewOptions(worksheet: StoredWorksheet, submitted: Record<string, unknown>): boolean {
  let hasChanged = false
  for (const component of worksheet.components) {
    const { id = '', extra } = component
    if (!extra?.addOption || extra.present !== 'DROPDOWN') continue
    const options = readOptions(submitted[id], component)
    if (!options.length) continue
    component.extra = { ...extra, options: [...extra.options, ...options] }
    hasChanged = true
  }
  return hasChanged
}

function readOptions(value: unknown, { extra }: Component): SelectOption[] {
  const known = new Set((extra?.options as SelectOption[]).map(({ key }) => key))
  const entries = (Array.isArray(value) ? value : []) as Partial<SelectOption>[]
  return entries.flatMap((entry) => {
    if (typeof entry?.key !== 'string' || typeof entry.value !== 'string' || known.has(entry.key)) return []
    const { key, value, position, color } = entry
    return {
      key,
      value: value.slice(0, longestLabel),
      position: Number(position) || known.size + 1,
      color: /^#[\da-f]{6}$/i.test(color ?? '') ? color : '',
      defaultFlag: false,
      deletedFlag: false,
    }
  })
}
