import {
  hasValue,
  isType,
  optionsOf,
  readOtherText,
  settingsOf,
  type ComponentModel,
  type ComponentType,
  type FieldValue,
  type FieldValues,
} from '@/core/fields'
import { rowsOf } from '@/core/fields/records'
import type { FieldFlags } from '@/core/rules'
import { formatByDateGranularity } from '@/core/time'
import { coreContext, t } from '@/locales'
import { getDateLimits } from './dateLimits'

/** While something is being chosen, half a choice is no mistake yet. */
export const checkedOnSubmit: ComponentType[] = ['IMAGE', 'FILE', 'SINGLE_SELECT', 'MULTIPLE_SELECT']

/** What is wrong with a field's value by itself, in the user's language; "" when nothing is. Nobody can mend a locked field. */
export function checkField(field: ComponentModel, values: Readonly<FieldValues>, flags: FieldFlags): string {
  const value = values[field.id]
  if (!flags.editable) return ''
  if (field.type === 'SUBFORM' && rowsOf(value).some(({ isUnfinished }) => isUnfinished))
    return t('uniApp.worksheetForm.rowUnfinished')
  const rangeError = checkSelectRange(field, value)
  if (rangeError) return rangeError
  if (!flags.required && !hasValue(value)) return ''
  return (
    checkOtherOption(field, value) ||
    field.validate(toCheckedValue(field, value), { ...flags, ...getDateLimits(field, values) })
  )
}

/** How many options have to be chosen. It holds for an empty field too. */
function checkSelectRange(field: ComponentModel, value: FieldValue) {
  const { allowSelectRange, minValue: min, maxValue: max } = settingsOf(field, 'MULTIPLE_SELECT') ?? {}
  if (!allowSelectRange || !Number(min) || !Number(max)) return ''
  const count = Array.isArray(value) ? value.length : 0
  return count < Number(min) || count > Number(max) ? t('e.worksheet.form.selectRangeTip', { min, max }) : ''
}

/** The option "other" asks for words of its own. */
function checkOtherOption(field: ComponentModel, value: FieldValue) {
  const { otherFlag } = settingsOf(field, 'SINGLE_SELECT', 'MULTIPLE_SELECT') ?? {}
  const other = otherFlag && optionsOf(field).find((option) => option.customOtherFlag)
  if (!other || !Array.isArray(value)) return ''
  const isUnexplained = value.some((entry) =>
    entry === other.key ? !other.otherValue : readOtherText(entry)?.trim() === '',
  )
  return isUnexplained ? t('fm.config.SINGLE_SELECT.otherPlaceHolder') : ''
}

/** Dates are compared with their limits as exactly as the field keeps them. */
function toCheckedValue(field: ComponentModel, value: FieldValue) {
  if (!isType(field, 'DATE')) return value
  return formatByDateGranularity(value, field.extra.dateFormatter, coreContext) || value
}
