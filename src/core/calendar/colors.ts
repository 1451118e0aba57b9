import { isColor } from '../colors.ts'
import { settingsOf } from '../fields/isType.ts'
import { optionsOf } from '../fields/options.ts'
import type { Component, FieldValues } from '../fields/types.ts'

/** What a calendar view says about the colours of its records. */
export interface ColorSettings {
  /** "FIELD": each record takes the colour of the option that it has chosen in a field. */
  calendarShowType?: string
  styleComponentId?: string
  styleColor?: string
}

/** For records of an application without a colour. */
const blue = '#2684FF'

export function getDateColor(
  { calendarShowType, styleComponentId, styleColor }: ColorSettings,
  fields: FieldValues,
  components: readonly Component[],
  appColor: string,
): string {
  const fallback = appColor || blue
  if (calendarShowType !== 'FIELD') return isColor(styleColor) ? styleColor : fallback
  const value = styleComponentId && fields[styleComponentId]
  const component = components.find(({ id }) => id === styleComponentId)
  const { colorful } = settingsOf(component, 'SINGLE_SELECT', 'MULTIPLE_SELECT') ?? {}
  if (!Array.isArray(value) || !component || !colorful) return fallback
  const color = optionsOf(component).find(({ key }) => key === value[0])?.color
  return isColor(color) ? color : fallback
}

/** The pale ground for a colour given as "#rrggbb" or "#rgb". Other colours stay as they are. */
export function getColor(color: string): string {
  const text = color.toLowerCase()
  if (!/^#([\da-f]{3}|[\da-f]{6})$/.test(text)) return text
  const digits = text.length === 4 ? text.replace(/[^#]/g, '$&$&') : text
  const channels = [1, 3, 5].map((at) => Number.parseInt(digits.slice(at, at + 2), 16))
  return `rgba(${channels},0.1)`
}
