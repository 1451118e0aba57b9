import { sortBy } from 'es-toolkit'
import { hasValue } from '../emptiness.ts'
import { ComponentModel } from './model.ts'
import { optionsOf, optionValuesText, sumOptionScores } from '../options.ts'
import type { FieldValue, SelectOption } from '../types.ts'

/** One or several options of a list. The value is always the list of their keys. */
export class SelectComponentModel extends ComponentModel<'SINGLE_SELECT' | 'MULTIPLE_SELECT'> {
  override get defaultFormValue(): FieldValue {
    const keys = this.defaultKeys
    if (!keys.length) return null
    return this.type === 'SINGLE_SELECT' ? keys.slice(0, 1) : keys
  }

  /** A shared option set knows no defaults of its own, so the field names them. */
  private get defaultKeys() {
    if (this.extra.optionSetType === 'USE_OPTION_SETS') {
      return (this.defaultValue.value ?? []).flatMap(({ text }) => text || [])
    }
    return optionsOf(this)
      .filter((option) => option.defaultFlag)
      .map(({ key }) => key)
  }

  override formatString(value: FieldValue) {
    return optionValuesText(value, this.extra)
  }

  /** The sum of the chosen options' scores; undefined when the field gives none or nothing is chosen. */
  getScore(value: FieldValue): number | undefined {
    if (!this.extra.enableScoreFlag || !hasValue(value)) return undefined
    return sumOptionScores(this, value)
  }

  /**
   * The option that a key, a label or a score stands for, in this order: where options are called by numbers, "3" is the one
   * of that name, whatever others are worth. A deleted one is only found where no other is meant.
   */
  getOption(name: unknown): SelectOption | undefined {
    if (!hasValue(name)) return undefined
    const options = sortBy(optionsOf(this), [({ deletedFlag }) => Boolean(deletedFlag)])
    const findBy = (part: 'key' | 'value' | 'score') =>
      options.find((option) => hasValue(option[part]) && String(option[part]) === String(name))
    return findBy('key') ?? findBy('value') ?? findBy('score')
  }
}
