import type { PublicFormDefinition } from '@/api/types/shares'
import { peopleTypes, type Component } from '@/core/fields'
import { findSources } from '@/core/fields/dependencies'

/**
 * A worksheet as a public form shows it: what it asks for, in its own order, and none of the organization's people. What is
 * calculated from fields that a visitor isn't given isn't shown: it would be wrong.
 */
export function askedFields(form: PublicFormDefinition): PublicFormDefinition {
  const asked = [...new Set(form.publicComponents?.map(({ componentId }) => componentId))]
  const components = (form.components ?? []).filter(({ type }) => !peopleTypes.includes(type))
  const given = new Set(
    components.flatMap((field) => [field, ...(field.referenceWorksheetComponents ?? [])]).map(({ id }) => id),
  )
  const placeOf = ({ id = '' }: { id?: string }) => asked.indexOf(id)
  const isShown = (field: Component) =>
    (!asked.length || placeOf(field) >= 0) && operandsOf(field).every((id) => given.has(id))
  return {
    ...form,
    components: components
      .map((field) => (isShown(field) ? field : { ...field, readable: false }))
      .sort((one, other) => placeOf(one) - placeOf(other)),
  }
}

const operandsOf = (field: Component) =>
  field.type === 'FORMULA' || field.type === 'TEXT_COMB' ? findSources(field) : []
