/*
 * Checks how a number field's value is rounded, and which values pass through unchanged.
 */
import { expect, it } from 'vitest'
import { roundRecordDigits } from './roundRecordDigits'

// Halves go up, also below zero: -2.25 becomes -2.2.
it.each<[unknown, object, unknown]>([
  [1.005, { point: 2 }, 1.01],
  ['12.345', { point: 2 }, 12.35],
  [-2.25, { point: 1 }, -2.2],
  [1.6, { point: 0 }, 1.6],
  [0.1255, { point: 1, showPercent: true }, 0.126],
  [null, { point: 2 }, null],
  ['a lot', { point: 2 }, 'a lot'],
])('shows %j with %j as %j', (value, extra, expected) => {
  expect(roundRecordDigits([{ id: 'n', type: 'DIGIT', extra }], { n: value })).toEqual({ n: expected })
})
