/*
 * Gives one small form definition to askedFields twice, without and with a list of asked fields,
 * and compares the ids that stay readable, in their order.
 */
import { expect, it } from 'vitest'
import type { PublicFormDefinition } from '@/api/types/shares'
import { askedFields } from './askedFields'

it('a public form shows what it asks for, and no figure that its visitor’s phone can’t work out', () => {
  const total = (id: string, custom: string) => ({
    id,
    type: 'FORMULA' as const,
    extra: { digitValue: { custom } },
  })
  const components = [
    { id: 'count', type: 'DIGIT' as const },
    { id: 'clerk', type: 'MEMBER' as const },
    total('double', '<count>*2'),
    total('price', '<count>*<secretRate>'),
    { id: 'note', type: 'TEXT' as const },
  ]
  const shownFields = (names: string[]) => {
    const publicComponents = names.map((componentId) => ({ componentId }))
    const form = askedFields({ components, publicComponents } as PublicFormDefinition)
    return form.components.flatMap(({ id, readable }) => (readable === false ? [] : id))
  }
  // Nothing is asked for by name, so the components keep their own order; price drops out because
  // secretRate isn't among them.
  expect(shownFields([])).toEqual(['count', 'double', 'note'])
  // Asking for price doesn't help it, and note goes because it isn't asked for.
  expect(shownFields(['price', 'double', 'count'])).toEqual(['double', 'count'])
})
