import { findMembership } from '../access/memberships.ts'
import { findCaretaker } from '../applications/caretaker.ts'
import type { Database } from '../base/database.ts'
import { openTable } from '../records/table.ts'
import type { Step } from './definition.ts'
import type { Run } from './store.ts'

/** The people who deal with a step. If none is left for a decision, it falls to the application's caretaker. */
export function findHandlers(db: Database, run: Run, step: Step): string[] {
  const { members = [], memberFields = [], type } = step
  const fields = openTable(db, run.worksheetId).byId.get(run.recordId)?.fields ?? {}
  const named = [...members, ...memberFields.flatMap((id) => (fields[id] ?? []) as string[])]
  const present = [...new Set(named)].filter((userId) => findMembership(db, userId, run.organizationId))
  if (present.length || type === 'NOTIFY') return present
  const caretaker = findCaretaker(db, run.applicationId)
  return caretaker ? [caretaker] : []
}
