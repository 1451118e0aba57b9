import type { PublicFormDefinition } from '@/api/types/shares'
import { peopleTypes } from '@/core/fields'

/** A worksheet as a public form shows it: what it asks for, in its own order, and none of the organization's people. */
export function askedFields(form: PublicFormDefinition): PublicFormDefinition {
  const asked = [...new Set(form.publicComponents?.map(({ componentId }) => componentId))]
  const components = (form.components ?? []).filter(({ type }) => !peopleTypes.includes(type))
  if (!asked.length) return { ...form, components }
  const placeOf = ({ id = '' }: { id?: string }) => asked.indexOf(id)
  return {
    ...form,
    components: components
      .map((field) => (placeOf(field) < 0 ? { ...field, readable: false } : field))
      .sort((one, other) => placeOf(one) - placeOf(other)),
  }
}
