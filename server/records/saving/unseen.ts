import { isEqual, memoize } from 'es-toolkit'
import { WorksheetFormDefaultValue, type RecordView } from '../../../src/core/defaults/index.ts'
import { withSystemFields } from '../../../src/core/defaults/calculation.ts'
import { createRecalculationOrder } from '../../../src/core/defaults/order.ts'
import { readField } from '../../../src/core/defaults/reading.ts'
import { WorksheetModel, type Component, type FieldValues } from '../../../src/core/fields/index.ts'
import { NotHere, whenHere } from '../../../src/core/fields/notHere.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { RecordDesk } from '../desk.ts'
import type { Draft } from './draft.ts'
import { createDefaultValueSource } from './source.ts'
import { neverSent } from './submitted.ts'

/**
 * A form fills in anew what follows from a change, such as the address of another customer. What it can't work out, since its
 * user isn't given all that this reads, it leaves to the platform. To find out what that is, the form's calculation runs here
 * with what the user sees.
 */
export async function followUnseen(desk: RecordDesk, draft: Draft): Promise<void> {
  // Whoever makes a record sends all that they know.
  if (!draft.before) return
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
  if (mayLeave(draft)) await follow(draft)

  /** Stored values that follow from a change and weren't sent: they are left, or were right already. */
  function findUnsent({ worksheet, record, before, ...draft }: Draft): Component[] {
    const changedIds = findChanged({ worksheet, record, before, ...draft })
    return orderOf(worksheet)
      .after(changedIds)
      .filter(
        ({ id = '', type }) => !neverSent.includes(type) && isEqual(before?.fields[id], record.fields[id]),
      )
  }

  function mayLeave(draft: Draft): boolean {
    return (
      (draft.before && findUnsent(draft).length > 0) || draft.subForms.some(({ rows }) => rows.some(mayLeave))
    )
  }

  /** Gives what the form holds then. */
  async function follow(draft: Draft, mainRecord?: RecordView): Promise<FieldValues> {
    const { worksheet, record, before, defaulted, subForms } = draft
    const values = presenter.showAllFields(worksheet, record)
    const form = {
      get: (id: string) => values[id],
      set: (id: string, value: unknown) => void (values[id] = value),
    }
    const view = {
      registry: registryOf(worksheet),
      form,
      mainRecord,
      isSaved: before !== undefined,
      isPartial: !catalogue.author,
    }
    const calculation = new WorksheetFormDefaultValue({
      ...view,
      source,
      context,
      runProgram: async () => '',
    })
    const changedIds = findChanged(draft)
    const isTable = (id: string) => subForms.some(({ component }) => component.id === id)
    if (before) await calculation.calcDefaultValue(...changedIds.filter((id) => !isTable(id)))
    else await calculation.calcComputedFields(defaulted)
    for (const { component, rows } of subForms) {
      const shown = []
      for (const row of rows) shown.push(await follow(row, view))
      values[component.id ?? ''] = shown
    }
    await calculation.calcDefaultValue(...changedIds.filter(isTable))

    for (const { id = '' } of before ? findUnsent(draft) : []) {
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
  return worksheet.components.flatMap(({ id = '' }) =>
    tables.some(({ component }) => component.id === id) || !isEqual(before?.fields[id], record.fields[id])
      ? id
      : [],
  )
}
