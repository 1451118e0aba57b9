import type { PageResult } from '../../src/api/types/replies.ts'
import { readClock, toMoment, type ClockPlace } from '../../src/core/time/index.ts'
import { organizationsAtHand, type Membership } from '../access/memberships.ts'
import type { Database } from '../base/database.ts'
import type { Paging } from '../base/paging.ts'
import { Refusal } from '../base/refusal.ts'
import type { Entry } from './describe.ts'

const about = 'name, worksheetId, applicationId, applicantId'

const isAtHand = 'organizationId IN (SELECT value FROM json_each(?))'

/** What the caller has to do, and what they have started. */
const sources = {
  tasks: `
    SELECT processTasks.id, processTasks.detail, processTasks.status, processTasks.startedAt, ${about}
    FROM processTasks JOIN processRuns ON processRuns.id = runId
    WHERE userId = ? AND ${isAtHand}`,
  runs: `
    SELECT id, detail, status, startedAt, ${about} FROM processRuns
    WHERE applicantId = ? AND ${isAtHand}`,
}

/** Each narrows the list when the query names it. Several values come with commas between them. */
const among = (column: string) => `${column} IN (SELECT value FROM json_each(?))`
const filters = {
  applicantBy: among('applicantId'),
  applicationIds: among('applicationId'),
  processDefineId: among('processId'),
}

/** The latest change comes first. */
export function listEntries(
  db: Database,
  { userId, organizationId }: Membership,
  query: Record<string, string>,
  place: ClockPlace,
  paging: Paging,
): PageResult<Entry> {
  const table = query.applicantByFlag === 'true' ? 'processRuns' : 'processTasks'
  const source = table === 'processRuns' ? sources.runs : sources.tasks
  const conditions: [condition: string, ...values: string[]][] = []

  if (query.status) conditions.push([among(`${table}.status`), listText(query.status)])
  for (const [name, condition] of Object.entries(filters)) {
    if (query[name]) conditions.push([condition, listText(query[name])])
  }
  const words = query.search?.trim()
  if (words) conditions.push([`instr(fold(name || char(10) || ${table}.detail), fold(?))`, words])
  if (query.startedAt) conditions.push([`${table}.startedAt >= ?`, momentOf(query.startedAt, place)])
  // The last day is named by its first moment and belongs to the range.
  if (query.endedAt) conditions.push([`${table}.startedAt < ?`, momentOf(query.endedAt, place, 1)])

  return db.page<Entry>(
    `${source} ${conditions.map(([condition]) => `AND ${condition}`).join(' ')}
     ORDER BY ${table}.lastModifiedAt DESC, ${table}.rowid DESC`,
    [
      userId,
      JSON.stringify(organizationsAtHand(db, userId, organizationId)),
      ...conditions.flatMap(([, ...values]) => values),
    ],
    paging,
  )
}

/** Their tasks, and what they have started. */
export function listPartIds(db: Database, { userId, organizationId }: Membership): string[] {
  const atHand = JSON.stringify(organizationsAtHand(db, userId, organizationId))
  return Object.values(sources)
    .flatMap((source) => db.all<{ id: string }>(source, [userId, atHand]))
    .map(({ id }) => id)
}

const listText = (text: string) => JSON.stringify(text.split(','))

/** Days later by the user's clock: some days have 23 hours, some 25. */
function momentOf(text: string, place: ClockPlace, daysLater = 0): string {
  const moment = toMoment(readClock(Date.parse(text), place).add(daysLater, 'day'), place)
  if (Number.isNaN(Number(moment))) throw new Refusal(400, 'invalidValue')
  return moment.toISOString()
}
