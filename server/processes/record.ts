import type { Context } from 'hono'
import type { ApprovalShowRecord, TaskFieldPermission } from '../../src/api/types/approvals.ts'
import { hasValue } from '../../src/core/fields/emptiness.ts'
import { isLinkedTable } from '../../src/core/fields/isType.ts'
import type { Component } from '../../src/core/fields/types.ts'
import { combineFlags } from '../../src/core/rules/index.ts'
import type { SignedIn } from '../access/caller.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { openDesk, type RecordDesk } from '../records/desk.ts'
import { applyFormRules } from '../records/finding/formRules.ts'
import { draftRecord, type Draft } from '../records/saving/draft.ts'
import { findRecord } from '../records/reading.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { linkedFrom, withRows } from '../worksheets/reach.ts'
import { mayWriteField, type FieldRights, type WorksheetRights } from '../worksheets/rights.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'
import type { Part } from './part.ts'
import { isOpen } from './store.ts'

/** The record of a run, with what the caller's part in it lets them do. */
export function showRecord(c: Context<SignedIn>, platform: Platform, part: Part): ApprovalShowRecord {
  const desk = openTaskDesk(c, platform, part)
  const { worksheet, rights, presenter, catalogue } = desk
  const { id, fields } = presenter.showOnPage(worksheet, findRecord(desk, part.run.recordId))
  const required = requiredFields(part, worksheet)
  return {
    componentPermissions: catalogue
      .fieldsOf(worksheet)
      .map(({ id: componentId = '', readable = false }): TaskFieldPermission => ({
        componentId,
        readFlag: readable,
        editFlag: rights.edit !== 'NONE' && mayWriteField(rights, componentId, 'edit'),
        requiredFlag: required.includes(componentId),
      })),
    taskRecord: { id, fields },
  }
}

/** What a handler has changed, ready to be saved. */
export function draftTaskRecord(
  c: Context<SignedIn>,
  platform: Platform,
  part: Part,
  submitted: Record<string, unknown>,
): { desk: RecordDesk; draft: Draft } {
  const desk = openTaskDesk(c, platform, part)
  const record = findRecord(desk, part.run.recordId)
  const draft = draftRecord(desk, desk.worksheet, submitted, record, { isTask: true })
  return { desk, draft }
}

/** Nobody can fill in what is hidden, or what the worksheet's rules hide or lock with the values that are being saved. */
export function demandRequiredFields(desk: RecordDesk, { record }: Draft, part: Part): void {
  const { worksheet, catalogue, presenter } = desk
  const missing = requiredFields(part, worksheet).filter((id) => !hasValue(record.fields[id]))
  if (!missing.length) return
  const { fields: effects } = applyFormRules(desk, record, presenter.showAllFields(worksheet, record))
  const isDemanded = ({ id = '', readable = false }: Component) =>
    missing.includes(id) && combineFlags({ readable, editable: true, required: true }, effects[id]).required
  const field = catalogue.fieldsOf(worksheet).find(isDemanded)
  if (field) throw new Refusal(400, 'fillIn', { field: field.id })
}

function openTaskDesk(c: Context<SignedIn>, platform: Platform, part: Part): RecordDesk {
  const catalogue = new Catalogue(platform.db, c.var.userId)
  return openDesk(c, platform, part.run.worksheetId, withPart(catalogue, part))
}

/**
 * The worksheets as a part in a process shows them, with its record, the rows of that and what these are linked to. Of the
 * records behind those, it tells the names.
 */
export function withPart(own: Catalogue, part: Part): Catalogue {
  const worksheet = own.find(part.run.worksheetId)
  if (!worksheet) throw new Refusal(404, 'notFound')
  if (!part.task) return own.within(withRows(own, worksheet, { ...own.rightsIn(worksheet), edit: 'NONE' }))
  const everything = own.withoutLimits()
  const reach = withRows(everything, worksheet, rightsOfHandler(part, worksheet))
  const linked = linkedFrom(everything, reach, { role: own })
  // What only the role shows leads no farther than that does.
  const named = linkedFrom(everything, linkedFrom(everything, reach), { role: own, namedIn: reach })
  return own.within(reach, own.within(linked, own.within(named)))
}

/** The step says what its handlers see and change, whatever their role in the application is. */
function rightsOfHandler(part: Part, { components }: StoredWorksheet): WorksheetRights {
  const rules = fieldRules(part)
  const fields = components.flatMap(({ id = '' }): [string, FieldRights][] => {
    if (rules[id] === 'HIDDEN') return [[id, { read: false }]]
    return rules[id] ? [] : [[id, { edit: false }]]
  })
  return { fields: Object.fromEntries(fields), ...(!isWaiting(part) && { edit: 'NONE' }) }
}

/** The fields that the step demands. Linked records with a tab of their own are none: the page of a task adds nothing to them. */
function requiredFields(part: Part, { components }: StoredWorksheet): string[] {
  const rules = isWaiting(part) ? fieldRules(part) : {}
  return components.flatMap((field) => {
    const { id = '' } = field
    return rules[id] === 'REQUIRED' && !isLinkedTable(field) ? id : []
  })
}

const fieldRules = ({ run, task }: Part) => run.steps[task?.step ?? run.step]?.fields ?? {}

const isWaiting = ({ task }: Part) => task !== undefined && isOpen(task)
