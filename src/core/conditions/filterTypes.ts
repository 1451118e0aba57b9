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

const filterTypesByField: Record<string, FilterType[]> = {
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
}

/** The operators that a field type offers, in the order of the picker. The first is that of a new condition. */
export function getFilterTypes(componentType: string): readonly FilterType[] {
  return filterTypesByField[componentType] ?? []
}
