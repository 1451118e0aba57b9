/** Charts, and the pages that an application's designer has put together. */
export const reportSchema = `
CREATE TABLE customPages (
  id TEXT PRIMARY KEY,
  applicationId TEXT NOT NULL REFERENCES applications,
  sectionId TEXT NOT NULL REFERENCES sections,
  position INTEGER NOT NULL DEFAULT 0,
  name TEXT NOT NULL,
  icon TEXT NOT NULL,
  hide INTEGER NOT NULL DEFAULT 0,
  components TEXT NOT NULL DEFAULT '[]'
);
CREATE INDEX customPagesOfApplication ON customPages (applicationId);

-- A report on a custom page stays when its worksheet is deleted, and then says so.
CREATE TABLE reports (
  id TEXT PRIMARY KEY,
  worksheetId TEXT NOT NULL,
  customPageId TEXT REFERENCES customPages ON DELETE CASCADE,
  position INTEGER NOT NULL DEFAULT 0,
  settings TEXT NOT NULL
);
CREATE INDEX reportsOfWorksheet ON reports (worksheetId);
`
