import { isEqual, memoize, omit } from 'es-toolkit'
import { WorksheetFormDefaultValue, type RecordView } from '../../../src/core/defaults/index.ts'
import { WorksheetModel, type Component, type FieldValues } from '../../../src/core/fields/index.ts'
import { NotHere } from '../../../src/core/fields/notHere.ts'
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
  // Phones look things up as their user, also in the form of a task.
  const source = createDefaultValueSource(desk.byRole(), catalogue.author)
  const modelOf = memoize(
    (worksheet: StoredWorksheet) =>
      new WorksheetModel({ components: catalogue.shownFieldsOf(worksheet) }, context),
  )
  // In a new record, whatever wasn't sent is filled in.
  if (draft.before && findChanged(draft).length) await fillIn(draft)

  /** Does what the form has done, and gives what it holds then. */
  async function fillIn(draft: Draft, mainRecord?: RecordView): Promise<FieldValues> {
    const { worksheet, record, before, defaulted, subForms } = draft
    const shown = presenter.showAllFields(worksheet, record)
    const values = before ? shown : { ...omit(shown, [...systemFields.keys()]), operateType: 'CREATE' }
    const changedIds = findChanged(draft)
    if (!changedIds.length) return values

    const { registry } = modelOf(worksheet)
    const view = {
      registry,
      form: {
        get: (id: string) => values[id],
        set: (id: string, value: unknown) => void (values[id] = value),
      },
      mainRecord,
      isSaved: before !== undefined,
      isPartial: !catalogue.author,
    }
    const form = new WorksheetFormDefaultValue({ ...view, source, context, runProgram: async () => '' })
    const isTable = (id: string) => registry.get(id)?.type === 'SUBFORM'
    await form.calcDefaultValue(...changedIds.filter((id) => !isTable(id)))
    if (!before) await form.calcComputedFields(defaulted)
    for (const { component, rows } of subForms) {
      const { id = '' } = component
      // Others take the place of these.
      if (!registry.get(id)?.readable || (values[id] instanceof NotHere && !changedIds.includes(id))) continue
      const filled = []
      for (const row of rows) filled.push(await fillIn(row, view))
      values[id] = filled
    }
    if (changedIds.some(isTable)) await form.calcDefaultValue(...changedIds)

    const isLeft = ({ id, type }: Component) => values[id!] instanceof NotHere && !neverSent.includes(type)
    if (before) defaulted.push(...worksheet.components.filter(isLeft).map(({ id = '' }) => id))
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
