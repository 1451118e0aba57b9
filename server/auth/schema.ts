/** Who is signed in, and what protects the ways there. Secrets are kept as their digest. */
export const authSchema = `
-- A sign-in on one device.
CREATE TABLE sessions (
  id TEXT PRIMARY KEY,
  userId TEXT NOT NULL REFERENCES users
);
CREATE INDEX sessionsOfUser ON sessions (userId);

-- What its device was given: a new pair with each renewal.
CREATE TABLE sessionTokens (
  sessionId TEXT NOT NULL REFERENCES sessions ON DELETE CASCADE,
  accessToken TEXT PRIMARY KEY,
  accessExpiresAt INTEGER NOT NULL,
  refreshToken TEXT NOT NULL UNIQUE,
  refreshExpiresAt INTEGER NOT NULL
);
CREATE INDEX tokensOfSession ON sessionTokens (sessionId);

CREATE TABLE oneTimeCodes (
  address TEXT NOT NULL,
  type TEXT NOT NULL,
  code TEXT NOT NULL,
  expiresAt INTEGER NOT NULL,
  verified INTEGER NOT NULL DEFAULT 0,
  -- The request that it has served. Only that one can be repeated with it.
  usedBy TEXT,
  PRIMARY KEY (address, type)
);

-- How often somebody failed to get into an account, and until when the next try has to wait.
CREATE TABLE tries (
  kind TEXT NOT NULL,
  account TEXT NOT NULL,
  count INTEGER NOT NULL,
  waitUntil INTEGER NOT NULL,
  PRIMARY KEY (kind, account)
);

CREATE TABLE captchas (
  id TEXT PRIMARY KEY,
  service TEXT NOT NULL,
  answer INTEGER NOT NULL,
  ticket TEXT,
  randstr TEXT,
  -- What the solved task has opened. It opens nothing else.
  purpose TEXT,
  expiresAt INTEGER NOT NULL
);
`
