export type { Calculation, RecordForm, RecordView } from './calculation.ts'
export { computedTypes, WorksheetFormDefaultValue } from './engine.ts'
export { toNewRow } from './records.ts'
export type * from './source.ts'
