/*
 * Stores what a worksheet offers to do with its records, lists it for a caller and carries it out.
 * Each action is kept as two JSON texts: `settings`, which the client gets to see, and `effect`,
 * the field values that a submit writes and the list leaves out. Both routes open a desk for the
 * caller first; the submit then goes on with a desk without limits, but only after its checks have
 * passed. Listing and submitting share `suits`, so both judge a record by the same rule.
 */
import { Hono } from 'hono'
import { isEnabled, isProcessOff, type WorksheetAction } from '../../src/core/actions/index.ts'
import type { FieldValues } from '../../src/core/fields/types.ts'
import type { SignedIn } from '../access/caller.ts'
import type { Database } from '../base/database.ts'
import { readJson } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { openDesk, type RecordDesk } from '../records/desk.ts'
import { draftRecord } from '../records/saving/draft.ts'
import { queueOf } from '../records/queue.ts'
import { findRecord } from '../records/reading.ts'
import { submitEach } from '../records/saving/save.ts'
import type { StoredRecord } from '../records/table.ts'
import { canFillIn } from './offered.ts'

interface StoredAction {
  settings: WorksheetAction
  effect: FieldValues
}

export function addAction(db: Database, worksheetId: string, position: number, action: StoredAction): void {
  const { settings, effect } = action
  db.insert('worksheetActions', {
    id: settings.id,
    worksheetId,
    position,
    settings: JSON.stringify(settings),
    effect: JSON.stringify(effect),
  })
}

/**
 * The order by `position` is the order in which clients get the actions, and the one that
 * copyActions numbers anew.
 */
function listActions(db: Database, worksheetId: string): StoredAction[] {
  return db
    .all<{ settings: string; effect: string }>(
      'SELECT settings, effect FROM worksheetActions WHERE worksheetId = ? ORDER BY position',
      [worksheetId],
    )
    .map(({ settings, effect }) => ({ settings: JSON.parse(settings), effect: JSON.parse(effect) }))
}

/** Copied worksheets offer the same. */
export function copyActions(db: Database, worksheetIds: ReadonlyMap<string, string>): void {
  for (const [original, copy] of worksheetIds) {
    // Positions are counted afresh from 0, so actions at 2 and 5 come out at 0 and 1. Each copy
    // needs an id of its own, as `id` is the table's primary key; it is set in the settings, from
    // which addAction takes the column too.
    listActions(db, original).forEach(({ settings, effect }, position) =>
      addAction(db, copy, position, { settings: { ...settings, id: newId() }, effect }),
    )
  }
}

export function actionRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()
  const inTurn = queueOf(db)

  routes.get('/worksheets/:id/actions', (c) => {
    const desk = openDesk(c, platform, c.req.param('id'))
    const recordId = c.req.query('recordId')
    const record = recordId && findRecord(desk, recordId)
    const actions = listActions(db, desk.worksheet.id).map(({ settings }) => settings)
    // Without a record there is nothing to judge by, so the whole list goes out with its filters.
    // With one, flatMap lets judgeUnseen drop an action by an empty array or put a changed one in
    // its place.
    const records = record
      ? actions.filter((action) => canFillIn(desk, action, record)).flatMap(judgeUnseen(desk, record))
      : actions
    return reply(c, { records, total: records.length })
  })

  /** An action does what its designer has laid down, whatever its caller may change by hand. */
  routes.post('/worksheets/:id/actions/:actionId/submit', async (c) => {
    const ids = (await readJson(c)).texts('recordIds')
    // What follows waits its turn in the queue of this database, so desk, action and records are
    // read in there and not before.
    return inTurn(async () => {
      const desk = openDesk(c, platform, c.req.param('id'))
      const action = listActions(db, desk.worksheet.id).find(
        ({ settings }) => settings.id === c.req.param('actionId'),
      )
      if (!action) throw new Refusal(404, 'notFound')
      const records = ids.map((id) => findRecord(desk, id))
      // All checks come before the first save: one record that no longer suits refuses the whole
      // request, and none is changed.
      if (isProcessOff(action.settings)) throw new Refusal(403, 'notAllowed')
      // It was offered, so somebody else has been quicker.
      if (!records.every((record) => stillSuits(desk, action.settings, record)))
        throw new Refusal(403, 'changedMeanwhile')
      const free = desk.withoutLimits()
      // Each draft reads its record again through the free desk instead of using `records`, which
      // were read within the caller's limits.
      await submitEach(free, ids, (id) =>
        draftRecord(free, free.worksheet, action.effect, findRecord(free, id)),
      )
      return done(c)
    })
  })

  const stillSuits = (desk: RecordDesk, action: WorksheetAction, record: StoredRecord) =>
    asksForWhatItFillsIn(action) || suits(desk, action, record)

  /** Judged by the whole record, also by what the caller may not read. */
  function suits(desk: RecordDesk, action: WorksheetAction, record: StoredRecord): boolean {
    const { catalogue, presenter, worksheet, context } = desk.withoutLimits()
    // Starts every field at null, so that a filter also finds a field that the presenter leaves
    // out. The shown values must be spread after it, or the nulls would wipe them out.
    const nothing = Object.fromEntries(catalogue.fieldsOf(worksheet).map(({ id = '' }) => [id, null]))
    return isEnabled(action, { ...nothing, ...presenter.showAllFields(worksheet, record) }, context)
  }

  /** The phone can't tell by itself whether an action suits a record when that depends on what is kept back from its user. */
  function judgeUnseen(desk: RecordDesk, record: StoredRecord) {
    const unseen = desk.catalogue.fieldsOf(desk.worksheet).filter(({ readable }) => !readable)
    return (action: WorksheetAction): WorksheetAction[] => {
      // Only a filter on an unreadable field is decided here. If the record suits, the action goes
      // out as `ALWAYS` without filters; otherwise it is left out. Other actions keep their
      // filters for the client to apply.
      const asksForUnseen = action.showFilters?.some(({ componentId }) =>
        unseen.some(({ id }) => id === componentId),
      )
      if (!asksForUnseen) return [action]
      return suits(desk, action, record) ? [{ ...action, showType: 'ALWAYS', showFilters: null }] : []
    }
  }

  /** "While there is no price", on the action that asks for the price: by now its form has been saved. */
  function asksForWhatItFillsIn({ clickType, showFilters, writeComponents }: WorksheetAction) {
    // With `INPUT`, a filter on field `price` and a write rule for `price` this gives true, and
    // stillSuits skips the filters. With another click type the list is empty and the filters
    // count.
    const filledIn = clickType === 'INPUT' ? (writeComponents ?? []).map((rule) => rule.componentId) : []
    return showFilters?.some(({ componentId }) => filledIn.includes(componentId)) ?? false
  }

  return routes
}
