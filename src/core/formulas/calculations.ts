/** Everything that needs the spreadsheet functions, for one lazy import. */
export { calcFormulaDefaultValue } from './formulaDefault.ts'
export { calcFormulaComponentValue } from './formulaField.ts'
