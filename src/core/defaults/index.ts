export type { Calculation, RecordForm, RecordView } from './calculation.ts'
export { WorksheetFormDefaultValue } from './engine.ts'
export { toNewLink, toNewRow } from './records.ts'
export type * from './source.ts'
