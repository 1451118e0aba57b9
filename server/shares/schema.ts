/** What strangers may see and fill in. */
export const shareSchema = `
-- Links to a record or a view.
CREATE TABLE recordShares (
  id TEXT PRIMARY KEY,
  type TEXT NOT NULL,
  worksheetId TEXT NOT NULL REFERENCES worksheets ON DELETE CASCADE,
  viewId TEXT NOT NULL,
  -- Empty for a whole view.
  recordId TEXT NOT NULL DEFAULT '',
  -- Whoever opened it to others. They see no more than this person does.
  sharedBy TEXT NOT NULL REFERENCES users,
  enableFlag INTEGER NOT NULL DEFAULT 0,
  password TEXT NOT NULL DEFAULT '',
  -- What phones that know the link's code call its worksheet. A new code comes with a new one.
  alias TEXT NOT NULL,
  validTime TEXT,
  UNIQUE (type, worksheetId, viewId, recordId)
);

CREATE TABLE publicForms (
  id TEXT PRIMARY KEY,
  -- What the form's link names.
  shareId TEXT NOT NULL UNIQUE,
  worksheetId TEXT NOT NULL REFERENCES worksheets ON DELETE CASCADE,
  -- The records that strangers make are theirs, as long as they are there.
  releasedBy TEXT NOT NULL REFERENCES users,
  enable INTEGER NOT NULL DEFAULT 1,
  settings TEXT NOT NULL
);
`
