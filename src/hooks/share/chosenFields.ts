import type { Worksheet } from '@/api/types/worksheets'

/** A worksheet as one of its codes shows it: with the fields that the code's own field names, or with all if it names none. */
export function chosenFields(worksheet: Worksheet, codeId?: string): Worksheet {
  const { components } = worksheet
  const chosen = components.find(({ id }) => id === codeId)?.referenceShowComponentIds
  if (!chosen?.length) return worksheet
  return { ...worksheet, components: components.filter(({ id = '' }) => chosen.includes(id)) }
}
