export { formatFormulaValue } from './formatFormulaValue.ts'
export type { ProgramRunner } from './formulaDefault.ts'
