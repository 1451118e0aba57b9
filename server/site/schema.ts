/** Files that are too large to be kept in one piece. */
export const objectSchema = `
CREATE TABLE objects (
  key TEXT PRIMARY KEY,
  type TEXT NOT NULL,
  -- Null until all of it has arrived.
  size INTEGER,
  createdAt INTEGER NOT NULL
);

CREATE TABLE objectPieces (
  objectKey TEXT NOT NULL REFERENCES objects ON DELETE CASCADE,
  position INTEGER NOT NULL,
  content BLOB NOT NULL,
  PRIMARY KEY (objectKey, position)
) WITHOUT ROWID;
`
