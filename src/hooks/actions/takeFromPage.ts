import { findComponentDeep } from '@/core/conditions'
import { findSources } from '@/core/fields/dependencies'
import type { FieldValues } from '@/core/fields'
import type { FormSetup, MainRecord } from '../form/formSetup'
import { createFormStore } from '../form/formStore'

/** Takes the place of a field's id, so that the field isn't mistaken for the one of the record on the page. */
const apart = (id = '') => `taken-${id}`

/**
 * What the fields of another record take over from the record on the page. A task and its subtasks have the same fields, so
 * this is worked out before they stand in one form.
 */
export async function takeFromPage(
  setup: Omit<FormSetup, 'state'>,
  page: MainRecord,
  filledIds: readonly string[],
): Promise<FieldValues> {
  const taken = setup.worksheet.components.filter((field) => {
    const sources = findSources(field)
    const isFromPage = sources.length && sources.every((id) => findComponentDeep(page.fields, id))
    return isFromPage && filledIds.includes(field.id ?? '')
  })
  const components = taken.map((field) => ({ ...field, id: apart(field.id) }))
  const worksheet = { ...setup.worksheet, components, businessRules: [] }
  const { fillDefaults, values } = createFormStore({ ...setup, worksheet, state: 'create', main: page })
  await fillDefaults()
  return Object.fromEntries(taken.map(({ id = '' }) => [id, values[apart(id)]]))
}
