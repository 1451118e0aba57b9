/*
 * Checks that the spreadsheet library is loaded lazily, and only once a formula needs it.
 */
import { expect, test, vi } from 'vitest'
import type { FormulaContext } from './context.ts'
import { calcFormulaDefaultValue } from './formulaDefault.ts'

/**
 * Hoisted because vi.mock moves above the imports, and its factory needs this counter. The factory
 * still hands out the real module.
 */
const loaded = vi.hoisted(() => vi.fn())
vi.mock('./functions/spreadsheet.ts', (original) => {
  loaded()
  return original()
})

test('only a formula that calls a function of the spreadsheet library brings it along', async () => {
  const context = { now: () => new Date(), timeZone: 'UTC', locale: 'en-us' } as FormulaContext
  const calc = (formula: string) => calcFormulaDefaultValue({ formula }, () => null, context)
  expect(await Promise.all(['2 * 3', 'ROUND(2.5, 0) & "!"', 'SUM(1, 2)'].map(calc))).toEqual([6, '3!', 3])
  expect(loaded).not.toHaveBeenCalled()
  expect(await calc('IF(1 > 2, "a", MAX(1, 2))')).toBe(2)
  expect(loaded).toHaveBeenCalledOnce()
})
