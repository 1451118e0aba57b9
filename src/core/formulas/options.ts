import { hasValue } from '../fields/emptiness.ts'
import { chosenOptions } from '../fields/options.ts'
import type { Component, FieldValue } from '../fields/types.ts'

export const isSelect = ({ type }: Component) => type === 'SINGLE_SELECT' || type === 'MULTIPLE_SELECT'

/** The scores of the chosen options; options without a score are left out. */
export function chosenScores(select: Component, value: FieldValue): number[] {
  return chosenOptions(select, value).flatMap(({ score }) => (hasValue(score) ? [Number(score)] : []))
}

export function sumOptionScores(select: Component, value: FieldValue): number {
  return chosenScores(select, value).reduce((sum, score) => sum + score, 0)
}
