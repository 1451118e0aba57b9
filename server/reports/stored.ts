/*
 * Keeps each chart as JSON in the settings column and rebuilds the model from that alone, while
 * the other columns serve to find and sort the rows.
 */
import { ReportModel } from '../../src/core/charts/reportModel.ts'
import type { Database } from '../base/database.ts'

interface Row {
  settings: string
}

const toReport = ({ settings }: Row) => new ReportModel(JSON.parse(settings))

export function readReport(db: Database, id: string): ReportModel | undefined {
  const row = db.get<Row>('SELECT settings FROM reports WHERE id = ?', [id])
  return row && toReport(row)
}

export function listReports(db: Database, worksheetId: string): ReportModel[] {
  return db
    .all<Row>(
      'SELECT settings FROM reports WHERE worksheetId = ? AND customPageId IS NULL ORDER BY position, rowid',
      [worksheetId],
    )
    .map(toReport)
}

/**
 * The ids are stored twice, as columns and within settings. Queries go by the columns, callers see
 * those in settings, so a change must reach both.
 */
export function addReport(db: Database, report: ReportModel, position: number): void {
  const { id, worksheetId, customPageId } = report
  db.insert('reports', { id, worksheetId, customPageId, position, settings: JSON.stringify(report) })
}
