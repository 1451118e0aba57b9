/*
 * Writes a field's value as one line of text: valueOf first checks its shape, then the type's own
 * function describes it, or toText where the type has none.
 */
import { isNotEmpty } from './emptiness.ts'
import { toText } from './models/model.ts'
import { optionValuesText } from './options.ts'
import { valueOf } from './shapes.ts'
import type { Component, ComponentType, FieldValue, ValueOf } from './types.ts'

type ValueTexts = {
  [Type in ComponentType]?: (value: ValueOf<Type>, component: Component<Type>) => string | undefined
}

const textByType: ValueTexts = {
  SINGLE_SELECT: (keys, { extra = {} }) => optionValuesText(keys, extra),
  MULTIPLE_SELECT: (keys, { extra = {} }) => optionValuesText(keys, extra),
  MEMBER: (members) => join('、', members, ({ nickname }) => nickname),
  DEPARTMENT: (departments) => join('、', departments, ({ name }) => name),
  AREA: ({ name }) => name,
  LOCATION: ({ address }) => address,
  // A bare number is a count of links, which names none of them.
  REFERENCE_RECORD: (links) => (typeof links === 'number' ? '' : join(',', links, ({ title }) => title)),
}

/** A single entry may stand without its list. */
function join<Entry>(
  separator: string,
  entries: Entry | Entry[],
  nameOf: (entry: Entry) => string | undefined,
) {
  // concat takes a list or a single entry alike. An entry without a name leaves its place empty:
  // "A", undefined and "B" become "A,,B".
  return ([] as Entry[]).concat(entries).map(nameOf).join(separator)
}

/** A value where it stands alone as a title. Zero is nothing to name a record by. */
export function formatValueText<Type extends ComponentType>(
  component: Component<Type> | null | undefined,
  value: FieldValue,
): string {
  // A value of the wrong shape becomes undefined here, so the functions above can take their
  // entries apart unchecked.
  const own = component && valueOf(component.type, value)
  if (!component || !isNotEmpty(own)) return ''
  const describe = textByType[component.type]
  return describe ? (describe(own as ValueOf<Type>, component) ?? '') : toText(own)
}
