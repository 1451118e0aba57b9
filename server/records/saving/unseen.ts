import { isEqual, keyBy, memoize, omit, pick } from 'es-toolkit'
import { WorksheetFormDefaultValue, type RecordView } from '../../../src/core/defaults/index.ts'
import {
  WorksheetModel,
  type Component,
  type FieldValues,
  type SubFormRow,
} from '../../../src/core/fields/index.ts'
import { NotHere } from '../../../src/core/fields/notHere.ts'
import { systemFields } from '../../../src/core/fields/systemFields.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { RecordDesk } from '../desk.ts'
import type { Draft } from './draft.ts'
import { createProgramRunner } from './programs.ts'
import { createDefaultValueSource } from './source.ts'
import { neverSent } from './submitted.ts'

/** What has followed the changes in a record and in each of its rows. */
type Followers = Map<Draft, FieldValues>

/**
 * A form fills in anew what follows from a change, such as the address of another customer. What it can't work out, since its
 * user isn't given all that this reads, it leaves to the platform. The same calculation tells here what that was, with what
 * they are given, and with all that there is, whether anything has to follow at all.
 */
export async function followUnseen(desk: RecordDesk, draft: Draft): Promise<void> {
  // In a new record, whatever wasn't sent is filled in.
  if (!draft.before || !findChanged(draft).length) return
  // Phones look things up as their user, also in the form of a task.
  const left = findLeft(await followChanges(desk, desk.byRole(), draft))
  if (!left.length) return
  const complete = desk.withoutLimits()
  const followers = await followChanges(complete, complete, draft)
  for (const { row, id } of left) if (Object.hasOwn(followers.get(row) ?? {}, id)) row.defaulted.push(id)
}

function findLeft(followers: Followers) {
  return [...followers].flatMap(([row, values]) => {
    const isLeft = ({ id = '', type }: Component) =>
      values[id] instanceof NotHere && !row.sentIds.includes(id) && !neverSent.includes(type)
    return row.before ? row.worksheet.components.filter(isLeft).map(({ id = '' }) => ({ row, id })) : []
  })
}

/** Does what a form has done that shows what the desk does, and looks up what `lookups` gives. */
async function followChanges(desk: RecordDesk, lookups: RecordDesk, whole: Draft): Promise<Followers> {
  const { catalogue, presenter, context } = desk
  const source = createDefaultValueSource(lookups, catalogue.author)
  const runProgram = createProgramRunner(context)
  const modelOf = memoize(
    (worksheet: StoredWorksheet) =>
      new WorksheetModel({ components: catalogue.shownFieldsOf(worksheet) }, context),
  )
  const all: Followers = new Map()
  await fillIn(whole)
  return all

  /** Gives what the form holds then, or nothing where it is as before. */
  async function fillIn(draft: Draft, mainRecord?: RecordView): Promise<FieldValues | undefined> {
    const { worksheet, record, before, defaulted, subForms } = draft
    const changedIds = findChanged(draft)
    if (before && !changedIds.length) return undefined
    const shown = presenter.showAllFields(worksheet, before ?? record)
    const { registry } = modelOf(worksheet)
    // The rows of a closed worksheet never get to the form.
    const closed = subForms.flatMap(({ component: { id = '' } }) => (registry.get(id)?.readable ? [] : id))
    const values: FieldValues = omit(shown, closed)
    const ownIds = changedIds.filter((id) => registry.get(id)?.type !== 'SUBFORM')
    if (before) {
      // What follows from the changes is still as it was.
      const changes = presenter.showAllFields(worksheet, { ...record, fields: pick(record.fields, ownIds) })
      for (const id of ownIds) values[id] = changes[id]
    } else {
      for (const id of systemFields.keys()) delete values[id]
      for (const id of defaulted) values[id] = registry.get(id)?.defaultFormValue
      values.operateType = 'CREATE'
    }
    const followers: FieldValues = {}
    all.set(draft, followers)
    const view = {
      registry,
      form: {
        get: (id: string) => values[id],
        set: (id: string, value: unknown) => void (followers[id] = values[id] = value),
      },
      mainRecord,
      isSaved: before !== undefined,
      isPartial: !catalogue.author,
    }
    // What the form's own programs gave has been sent, unless its author may not fill that in.
    const isSent = !catalogue.seesAll && !defaulted.length
    const run = isSent ? async () => undefined : runProgram
    const form = new WorksheetFormDefaultValue({ ...view, source, context, runProgram: run })
    await form.calcDefaultValue(...ownIds)
    if (!before) await form.calcComputedFields(defaulted)
    for (const { component, rows } of subForms) {
      const { id = '' } = component
      if (!registry.get(id)?.readable || !changedIds.includes(id)) continue
      const former = keyBy((shown[id] ?? []) as SubFormRow[], ({ rowId }) => rowId)
      const filled = []
      for (const row of rows) filled.push((await fillIn(row, view)) ?? former[row.record.rowId])
      values[id] = filled
    }
    if (changedIds.length > ownIds.length) await form.calcDefaultValue(...changedIds)
    return values
  }
}

/** The fields that are other than before, with the sub-forms in whose rows something is. A new row may hold nothing. */
function findChanged({ worksheet, record, before, subForms }: Draft): string[] {
  const tables = subForms.filter(
    ({ rows, removed }) =>
      removed.length > 0 || rows.some((row) => !row.before || findChanged(row).length > 0),
  )
  const isOther = ({ id = '' }: Component) =>
    tables.some(({ component }) => component.id === id) || !isEqual(before?.fields[id], record.fields[id])
  return worksheet.components.filter(isOther).map(({ id = '' }) => id)
}
