import { isEqual, memoize, omit } from 'es-toolkit'
import { withSystemFields } from '../../../src/core/defaults/calculation.ts'
import { WorksheetFormDefaultValue, type RecordView } from '../../../src/core/defaults/index.ts'
import { createRecalculationOrder } from '../../../src/core/defaults/order.ts'
import { readField } from '../../../src/core/defaults/reading.ts'
import { WorksheetModel, type Component, type FieldValues } from '../../../src/core/fields/index.ts'
import { NotHere, whenHere } from '../../../src/core/fields/notHere.ts'
import { systemFields } from '../../../src/core/fields/systemFields.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { RecordDesk } from '../desk.ts'
import type { Draft } from './draft.ts'
import { createDefaultValueSource } from './source.ts'
import { neverSent } from './submitted.ts'

/**
 * A form fills in anew what follows from a change, such as the address of another customer. What it can't work out, since its
 * user isn't given all that this reads, it leaves to the platform. The same calculation tells here what that was, with what
 * they are given.
 */
export async function followUnseen(desk: RecordDesk, draft: Draft): Promise<void> {
  const { catalogue, presenter, context } = desk
  const own = createDefaultValueSource(desk, catalogue.author)
  const source: typeof own = {
    ...own,
    findRecords: async (id, ...query) => (catalogue.opens(id) ? own.findRecords(id, ...query) : undefined),
  }
  const orderOf = memoize(({ components }: StoredWorksheet) => createRecalculationOrder(components))
  const registryOf = memoize((worksheet: StoredWorksheet) => {
    const { registry } = new WorksheetModel({ components: catalogue.shownFieldsOf(worksheet) }, context)
    return withSystemFields({ registry, context })
  })
  if (mayLeave(draft)) await fillIn(draft)

  /** What follows in a saved record and wasn't sent. In a new one, whatever wasn't sent is filled in. */
  function findUnsent({ before, ...draft }: Draft): Component[] {
    const followers = before ? orderOf(draft.worksheet).after(findChanged({ before, ...draft })) : []
    return followers.filter(({ type }) => !neverSent.includes(type))
  }

  function mayLeave(draft: Draft): boolean {
    return findUnsent(draft).length > 0 || draft.subForms.some(({ rows }) => rows.some(mayLeave))
  }

  /** Does what the form has done, and gives what it holds then. */
  async function fillIn(draft: Draft, mainRecord?: RecordView): Promise<FieldValues> {
    const { worksheet, record, before, defaulted, subForms } = draft
    const shown = presenter.showAllFields(worksheet, record)
    const values = before ? shown : { ...omit(shown, [...systemFields.keys()]), operateType: 'CREATE' }
    const changedIds = findChanged(draft)
    if (!changedIds.length) return values

    const view = {
      registry: registryOf(worksheet),
      form: {
        get: (id: string) => values[id],
        set: (id: string, value: unknown) => void (values[id] = value),
      },
      mainRecord,
      isSaved: before !== undefined,
      isPartial: !catalogue.author,
    }
    const form = new WorksheetFormDefaultValue({ ...view, source, context, runProgram: async () => '' })
    const tables = subForms.filter(({ component }) => view.registry.get(component.id ?? '')?.readable)
    const tableIds = tables.map(({ component }) => component.id ?? '')
    await form.calcDefaultValue(...changedIds.filter((id) => !tableIds.includes(id)))
    if (!before) await form.calcComputedFields(defaulted)
    for (const { component, rows } of tables) {
      const { id = '' } = component
      // Others take the place of these.
      if (values[id] instanceof NotHere && !changedIds.includes(id)) continue
      const filled = []
      for (const row of rows) filled.push(await fillIn(row, view))
      values[id] = filled
    }
    await form.calcDefaultValue(...changedIds.filter((id) => tableIds.includes(id)))

    for (const { id = '' } of findUnsent(draft)) {
      if ((await whenHere(() => readField(view, id))) instanceof NotHere) defaulted.push(id)
    }
    return values
  }
}

/** The fields that are other than before, with the sub-forms in whose rows something is. */
function findChanged({ worksheet, record, before, subForms }: Draft): string[] {
  const tables = subForms.filter(
    ({ rows, removed }) => removed.length > 0 || rows.some((row) => findChanged(row).length > 0),
  )
  const isOther = ({ id = '' }: Component) =>
    tables.some(({ component }) => component.id === id) || !isEqual(before?.fields[id], record.fields[id])
  return worksheet.components.filter(isOther).map(({ id = '' }) => id)
}
