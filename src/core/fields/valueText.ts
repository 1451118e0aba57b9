import { isNotEmpty } from './emptiness.ts'
import { optionValuesText } from './options.ts'
import type { Component, ComponentType, FieldValue } from './types.ts'

type ValueText = (value: never, component: Component) => string | undefined

const joinNames =
  (key: string, separator: string) =>
  (value: Record<string, string> | Record<string, string>[]): string =>
    [value]
      .flat()
      .map((entry) => entry[key])
      .join(separator)

const textByType: Partial<Record<ComponentType, ValueText>> = {
  SINGLE_SELECT: (keys, { extra = {} }) => optionValuesText(keys, extra),
  MULTIPLE_SELECT: (keys, { extra = {} }) => optionValuesText(keys, extra),
  MEMBER: joinNames('nickname', '、'),
  DEPARTMENT: joinNames('name', '、'),
  AREA: ({ name }: { name?: string }) => name,
  LOCATION: ({ address }: { address?: string }) => address,
  REFERENCE_RECORD: joinNames('title', ','),
}

/** A value where it stands alone as a title. Zero is nothing to name a record by. */
export function formatValueText(component: Component | null | undefined, value: FieldValue): string {
  if (!component || !isNotEmpty(value)) return ''
  const describe = textByType[component.type] ?? String
  return describe(value as never, component) ?? ''
}
