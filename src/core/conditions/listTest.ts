import { hasValue } from '../fields/emptiness.ts'
import { isSelect, optionsOf, readOtherText } from '../fields/options.ts'
import type { Component, DepartmentNode } from '../fields/types.ts'
import { getEntries } from './operands.ts'
import type { FilterType } from './types.ts'
import type { Comparison, ValueTest } from './valueTests.ts'

/** Choices, people, departments, areas and linked records: each element is known by one key. */
export function createListTest({ filterType, operand, field, context }: Comparison): ValueTest | undefined {
  const toKey = createElementKey(field)
  const currentUser = context.currentUser?.id ?? 'CURRENT_USER'
  const toKeys = (value: unknown) =>
    (hasValue(value) ? [value].flat(2) : [])
      .map((element) => toKey(element === 'CURRENT_USER' ? currentUser : element))
      .filter((key) => key !== '' && key !== 'NULL')

  const elements = getEntries(operand).map(({ text, fields }) => fields?.targetId ?? fields?.code ?? text)
  const wanted = [...new Set(toKeys(elements))]
  const tests: Partial<Record<FilterType, () => (keys: string[]) => boolean>> = {
    EQUAL: () =>
      field.type === 'AREA' && context.isSearch
        ? (keys) => keys.some((code) => wanted.some((region) => liesWithin(code, region)))
        : (keys) => keys.length === wanted.length && wanted.every((key) => keys.includes(key)),
    CONTAIN: () => (keys) => keys.some((key) => wanted.includes(key)),
    CONTAIN_ALL: () => (keys) => wanted.every((key) => keys.includes(key)),
    BELONG: () => createBranchTest(wanted, context.departments),
    // A department contains those below it: the same question, asked from the other side.
    CONTAIN_CHILDREN: () => createBranchTest(wanted, context.departments),
  }
  const test = tests[filterType]?.()
  return test && ((value) => test(toKeys(value)))
}

function createElementKey(field: Component): (element: unknown) => string {
  if (isSelect(field)) return createOptionLabel(field)
  const name = field.type === 'REFERENCE_RECORD' ? 'rowId' : field.type === 'AREA' ? 'code' : 'id'
  return (element) => String((isObject(element) ? element[name] : element) ?? '')
}

const isObject = (element: unknown): element is Record<string, unknown> =>
  typeof element === 'object' && element !== null

/** Two options with the same label are the same choice. A text of the user's own, "other:...", stands for the "other" option. */
function createOptionLabel(select: Component) {
  const options = optionsOf(select)
  const labels = new Map(options.map(({ key, value }) => [key, value]))
  const other = options.find((option) => option.customOtherFlag)
  return (element: unknown) => {
    const key = String(element ?? '')
    return labels.get(key) ?? (readOtherText(key) === undefined ? key : (other?.value ?? key))
  }
}

/** The codes of a city and its districts begin alike: 440300 and 440305. */
const liesWithin = (code: string, region: string) =>
  code.length === region.length && code.startsWith(region.replace(/(00)+$/, ''))

/** Whether one of the departments is in the branches that grow from the given ones. */
function createBranchTest(ids: string[], root: DepartmentNode | null | undefined) {
  const branches = new Set<string>()
  const visit = (department: DepartmentNode, isInside: boolean) => {
    const inside = isInside || ids.includes(department.id)
    if (inside) branches.add(department.id)
    department.children?.forEach((child) => visit(child, inside))
  }
  if (root) visit(root, false)
  return (keys: string[]) => keys.some((key) => branches.has(key))
}
