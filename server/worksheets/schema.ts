/** Worksheets, who may do what in them, and their records. */
export const worksheetSchema = `
CREATE TABLE worksheets (
  id TEXT PRIMARY KEY,
  applicationId TEXT NOT NULL REFERENCES applications,
  -- Null for a worksheet that holds the rows of a sub-form.
  sectionId TEXT REFERENCES sections,
  position INTEGER NOT NULL DEFAULT 0,
  name TEXT NOT NULL,
  icon TEXT NOT NULL,
  hide INTEGER NOT NULL DEFAULT 0,
  components TEXT NOT NULL DEFAULT '[]',
  businessRules TEXT NOT NULL DEFAULT '[]',
  switches TEXT NOT NULL DEFAULT '[]'
);
CREATE INDEX worksheetsOfApplication ON worksheets (applicationId);

CREATE TABLE views (
  id TEXT PRIMARY KEY,
  worksheetId TEXT NOT NULL REFERENCES worksheets ON DELETE CASCADE,
  position INTEGER NOT NULL,
  name TEXT NOT NULL,
  type TEXT NOT NULL,
  settings TEXT NOT NULL DEFAULT '{}'
);
CREATE INDEX viewsOfWorksheet ON views (worksheetId);

-- What a role may not do, by worksheet.
CREATE TABLE roles (
  id TEXT PRIMARY KEY,
  applicationId TEXT NOT NULL REFERENCES applications,
  name TEXT NOT NULL,
  rights TEXT NOT NULL
);

CREATE TABLE roleMembers (
  roleId TEXT NOT NULL REFERENCES roles,
  userId TEXT NOT NULL REFERENCES users,
  PRIMARY KEY (roleId, userId)
);

-- Records are read by the worksheet, so each is kept in one piece.
CREATE TABLE records (
  id TEXT PRIMARY KEY,
  worksheetId TEXT NOT NULL REFERENCES worksheets ON DELETE CASCADE,
  content TEXT NOT NULL
);
CREATE INDEX recordsOfWorksheet ON records (worksheetId);

-- The last number that each serial number field has given, by the period in which it counts.
CREATE TABLE serialNumbers (
  worksheetId TEXT NOT NULL REFERENCES worksheets ON DELETE CASCADE,
  componentId TEXT NOT NULL,
  period TEXT NOT NULL,
  last INTEGER NOT NULL,
  PRIMARY KEY (worksheetId, componentId, period)
);
`
