import type { StoredWorksheet } from './stored.ts'

/** The worksheets that hold the rows of its sub-forms. */
export function findRowWorksheets(
  { components }: StoredWorksheet,
  find: (id?: string) => StoredWorksheet | undefined,
): StoredWorksheet[] {
  return components.flatMap(({ type, referenceWorksheetId }) =>
    type === 'SUBFORM' ? (find(referenceWorksheetId) ?? []) : [],
  )
}
