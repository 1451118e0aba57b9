/*
 * Goes through the stored worksheets, picks the summary fields that come to 0 when there is
 * nothing to sum up, and writes that 0 into records which lack it. Values already there stay as
 * they are, so a second run changes nothing.
 */
import { summaryOfNothing } from '../../src/core/fields/models/computed.ts'
import { settingsOf } from '../../src/core/fields/isType.ts'
import type { Component } from '../../src/core/fields/types.ts'
import type { Database } from '../base/database.ts'
import { forgetTable } from './table.ts'

/** Older data files say nothing where a count or a sum is 0. Then no filter for 0 would find it. */
export function fillEmptySums(db: Database): void {
  const worksheets = db.all<{ id: string; components: string }>('SELECT id, components FROM worksheets')
  db.transaction(() => {
    for (const { id, components } of worksheets) {
      const sums = (JSON.parse(components) as Component[]).filter(
        (field) => summaryOfNothing(settingsOf(field, 'SUMMARY') ?? {}) === 0,
      )
      for (const { id: fieldId } of sums) {
        // The quotes keep an id with a dot or bracket in it as one key of the path.
        const place = `$.fields."${fieldId}"`
        db.run(
          `UPDATE records SET content = json_set(content, ?, 0)
           WHERE worksheetId = ? AND json_extract(content, ?) IS NULL`,
          [place, id, place],
        )
        forgetTable(db, id)
      }
    }
  })
}
