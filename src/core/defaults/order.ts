import { uniq } from 'es-toolkit'
import { findSources } from '../fields/dependencies.ts'
import type { Component } from '../fields/types.ts'

export interface RecalculationOrder<Field extends Component> {
  /** The fields to recalculate after a change of the given ones. */
  after(changedIds: readonly string[]): Field[]
  /** All fields of the worksheet. */
  all(): Field[]
  /** What a field is calculated from. */
  sourcesOf(id: string): readonly string[]
}

/** Puts every field behind those that it is calculated from. Fields that feed each other stand there once, too. */
export function createRecalculationOrder<Field extends Component>(
  fields: readonly Field[],
): RecalculationOrder<Field> {
  // The walk ends with what comes first, so it goes through the fields from the last to the first.
  const backwards = [...fields].reverse()
  const dependents = new Map<string, Field[]>()
  const sources = new Map<string, string[]>()
  for (const field of backwards) {
    const own = uniq([...findSources(field), ...findLinks(field)])
    sources.set(field.id ?? '', own)
    for (const source of own) {
      const known = dependents.get(source)
      if (known) known.push(field)
      else dependents.set(source, [field])
    }
  }

  function walk(starts: readonly Field[], visited = new Set<string>()) {
    const finished: Field[] = []
    const visit = (field: Field) => {
      const id = field.id ?? ''
      if (visited.has(id)) return
      visited.add(id)
      dependents.get(id)?.forEach(visit)
      finished.push(field)
    }
    starts.forEach(visit)
    return finished.reverse()
  }

  return {
    after: (changedIds) =>
      walk(
        changedIds.flatMap((id) => dependents.get(id) ?? []),
        new Set(changedIds),
      ),
    all: () => walk(backwards),
    sourcesOf: (id) => sources.get(id) ?? [],
  }
}

/** The field through which another worksheet's values come. */
function findLinks({ type, referenceRecordId, referenceComponentId }: Component): string[] {
  const link = type === 'DATA_BARCODE' ? referenceComponentId : referenceRecordId
  return ['REFERENCE_FIELD', 'SUMMARY', 'DATA_BARCODE'].includes(type) && link ? [link] : []
}
