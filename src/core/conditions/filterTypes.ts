import type { ComponentType } from '../fields/types.ts'
import type { FilterType } from './types.ts'

const presence: FilterType[] = ['EMPTY', 'NOT_EMPTY']
const equality: FilterType[] = ['EQUAL', 'NOT_EQUAL']
const membership: FilterType[] = ['CONTAIN', 'NOT_CONTAIN']
const titles: FilterType[] = ['TITLE_CONTAIN', 'TITLE_NOT_CONTAIN']

const text: FilterType[] = [
  ...equality,
  ...membership,
  ...(['BEGIN_WITH', 'NOT_BEGIN_WITH', 'END_WITH', 'NOT_END_WITH'] as const),
  ...presence,
]
const ordered: FilterType[] = [
  ...equality,
  ...(['GREATER', 'LESS', 'GREATER_EQUAL', 'LESS_EQUAL', 'RANGE', 'NOT_RANGE'] as const),
  ...presence,
]
const choice: FilterType[] = [...equality, ...membership, ...presence]
const multipleChoice: FilterType[] = [...equality, ...membership, 'CONTAIN_ALL', ...presence]

/** Where the platform has other operators for a field type: in its workflows, and where a field holds several values. */
type FurtherKind =
  | 'SUBFORM_WORKFLOW'
  | 'REFERENCE_RECORD_MULTIPLY'
  | 'REFERENCE_RECORD_WORKFLOW'
  | 'REFERENCE_RECORD_MULTIPLY_WORKFLOW'
  | 'MEMBER_MULTIPLY'

/** No filter offers the fields that have none. */
const filterTypesByField: Record<ComponentType | FurtherKind, FilterType[]> = {
  TEXT: text,
  DIGIT: ordered,
  SINGLE_SELECT: choice,
  MULTIPLE_SELECT: multipleChoice,
  DATE: ordered,
  IMAGE: presence,
  FILE: presence,
  SERIAL_NUMBER: text,
  REFERENCE_FIELD: [...equality, ...membership, 'BEGIN_WITH', 'END_WITH', ...presence],
  SIGNATURE: presence,
  RATE: [...equality, ...presence],
  SUBFORM: presence,
  SUBFORM_WORKFLOW: multipleChoice,
  REFERENCE_RECORD: choice,
  REFERENCE_RECORD_MULTIPLY: multipleChoice,
  REFERENCE_RECORD_WORKFLOW: [...equality, ...membership, ...titles, ...presence],
  REFERENCE_RECORD_MULTIPLY_WORKFLOW: [...equality, ...membership, 'CONTAIN_ALL', ...titles, ...presence],
  MEMBER: choice,
  MEMBER_MULTIPLY: multipleChoice,
  DEPARTMENT: [
    ...equality,
    ...membership,
    ...(['BELONG', 'NOT_BELONG', 'CONTAIN_CHILDREN', 'NOT_CONTAIN_CHILDREN'] as const),
    ...presence,
  ],
  AREA: [...equality, ...presence],
  MAIL: text,
  TELEPHONE: text,
  DATETIME: ordered,
  FORMULA: ordered,
  SUMMARY: ordered,
  LOCATION: presence,
  CERTIFICATE: text,
  TEXT_COMB: text,
  RICH_TEXT: presence,
  ROLE: [],
  DIVIDER: [],
  DATA_BARCODE: [],
  USER_TARGET: [],
}

/** The operators that a field type offers, in the order of the picker. The first is that of a new condition. */
export function getFilterTypes(componentType: ComponentType | FurtherKind): readonly FilterType[] {
  // The server may know types that this app doesn't.
  return filterTypesByField[componentType] ?? []
}

/** Whether the values of a field are compared as texts. Phone numbers have the same operators, but a way of their own. */
export const isComparedAsText = (type: ComponentType) =>
  type !== 'TELEPHONE' && filterTypesByField[type] === text
