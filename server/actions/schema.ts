/**
 * Declares the table of worksheet actions; the foreign key lets them go together with their
 * worksheet.
 */
export const actionSchema = `
-- What a worksheet offers to do with its records.
CREATE TABLE worksheetActions (
  id TEXT PRIMARY KEY,
  worksheetId TEXT NOT NULL REFERENCES worksheets ON DELETE CASCADE,
  position INTEGER NOT NULL,
  settings TEXT NOT NULL,
  -- The values that it gives the fields of a record.
  effect TEXT NOT NULL DEFAULT '{}'
);
`
