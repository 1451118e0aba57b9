/*
 * Lays the demo accounts out as aligned columns under a line with their shared password.
 */
import { emailOf, password, people, type Person } from './people.ts'

/** The demo's accounts, to be read in a terminal. */
export function accountTable(): string {
  const rows = Object.entries<Person>(people).map(([id, { mobile, shows }]) => [emailOf(id), mobile, shows])
  const table = [['Email', 'or phone, +852', ''], ...rows]
  // Only the first two columns are measured: nothing follows the third, so it needs no padding.
  const widths = [0, 1].map((column) => Math.max(...table.map((row) => row[column]?.length ?? 0)))
  const lines = table.map(
    (row) => `  ${row.map((cell, column) => cell.padEnd(widths[column] ?? 0)).join('  ')}`,
  )
  return [`  Password of every demo account: ${password}`, '', ...lines.map((line) => line.trimEnd())].join(
    '\n',
  )
}
