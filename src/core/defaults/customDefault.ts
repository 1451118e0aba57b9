import type { ComponentModel, FieldValue } from '../fields/index.ts'
import { splitFormulaTokens } from '../formulas/references.ts'
import type { Calculation } from './calculation.ts'
import { convertDefaultValue } from './conversion.ts'
import { findField } from './reading.ts'

/** Puts a template of texts and fields together, piece by piece. */
export async function calcCustomDefaultValue(
  target: ComponentModel,
  calculation: Calculation,
): Promise<FieldValue> {
  let accumulated: FieldValue = ''
  for (const piece of splitFormulaTokens([target.defaultValue.custom ?? ''])) {
    if (typeof piece === 'string') {
      // Words around a list of people or files say nothing.
      if (typeof accumulated === 'string') accumulated += piece
    } else {
      const field = findField(calculation, piece)
      accumulated = await convertDefaultValue({
        accumulated,
        value: field?.value,
        target,
        origin: field?.component ?? null,
        source: calculation.source,
      })
    }
  }
  return accumulated
}
