/** People, organizations and what the Workbench shows. Columns are named as the fields that the client reads. */
export const schema = `
CREATE TABLE users (
  id TEXT PRIMARY KEY,
  nickname TEXT NOT NULL,
  avatar TEXT,
  languageType TEXT NOT NULL DEFAULT 'EN-US',
  mobilePrefix TEXT NOT NULL DEFAULT '',
  mobile TEXT NOT NULL DEFAULT '',
  email TEXT NOT NULL DEFAULT '',
  password TEXT,
  cancelledAt TEXT,
  createdAt TEXT NOT NULL
);

-- What a request with an "idempotency-key" made, in case that it comes again.
CREATE TABLE creations (
  userId TEXT NOT NULL REFERENCES users,
  path TEXT NOT NULL,
  creationKey TEXT NOT NULL,
  createdId TEXT NOT NULL,
  PRIMARY KEY (userId, path, creationKey)
);

CREATE TABLE attachments (
  id TEXT PRIMARY KEY,
  ownerId TEXT REFERENCES users,
  functionName TEXT NOT NULL,
  name TEXT NOT NULL,
  type TEXT NOT NULL,
  content BLOB NOT NULL,
  -- Where the content of a large file lies instead.
  objectKey TEXT
);
CREATE INDEX attachmentsOfObject ON attachments (objectKey);

CREATE TABLE organizations (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL,
  code TEXT NOT NULL UNIQUE,
  logo TEXT,
  industry TEXT NOT NULL DEFAULT '',
  scale TEXT NOT NULL DEFAULT '',
  location TEXT NOT NULL DEFAULT '',
  companyName TEXT NOT NULL DEFAULT '',
  job TEXT NOT NULL DEFAULT '',
  createdAt TEXT NOT NULL
);

CREATE TABLE memberships (
  organizationId TEXT NOT NULL REFERENCES organizations,
  userId TEXT NOT NULL REFERENCES users,
  memberType TEXT NOT NULL DEFAULT 'PERMANENT',
  memberStatus TEXT NOT NULL DEFAULT 'ACTIVE',
  privilege TEXT NOT NULL DEFAULT 'MEMBER',
  operationCodes TEXT NOT NULL DEFAULT '[]',
  jobNumber TEXT NOT NULL DEFAULT '',
  jobIds TEXT NOT NULL DEFAULT '[]',
  lastModifiedAt TEXT NOT NULL,
  PRIMARY KEY (organizationId, userId)
);
CREATE INDEX membershipsOfUser ON memberships (userId);

CREATE TABLE departments (
  id TEXT PRIMARY KEY,
  organizationId TEXT NOT NULL REFERENCES organizations,
  parentId TEXT REFERENCES departments,
  name TEXT NOT NULL
);

CREATE TABLE departmentMembers (
  departmentId TEXT NOT NULL REFERENCES departments,
  userId TEXT NOT NULL REFERENCES users,
  PRIMARY KEY (departmentId, userId)
);
CREATE INDEX departmentsOfUser ON departmentMembers (userId);

CREATE TABLE jobs (
  id TEXT PRIMARY KEY,
  organizationId TEXT NOT NULL REFERENCES organizations,
  name TEXT NOT NULL
);

CREATE TABLE invitations (
  id TEXT PRIMARY KEY,
  organizationId TEXT NOT NULL REFERENCES organizations,
  inviterId TEXT NOT NULL REFERENCES users,
  nickname TEXT NOT NULL DEFAULT '',
  phone TEXT NOT NULL DEFAULT '',
  email TEXT NOT NULL DEFAULT '',
  jobNumber TEXT NOT NULL DEFAULT '',
  jobIds TEXT NOT NULL DEFAULT '[]',
  departmentIds TEXT NOT NULL DEFAULT '[]',
  accepted INTEGER NOT NULL DEFAULT 0,
  createdAt TEXT NOT NULL
);

CREATE TABLE applicationGroups (
  id TEXT PRIMARY KEY,
  organizationId TEXT NOT NULL REFERENCES organizations,
  name TEXT NOT NULL
);

CREATE TABLE applications (
  id TEXT PRIMARY KEY,
  teamId TEXT NOT NULL REFERENCES organizations,
  groupId TEXT REFERENCES applicationGroups ON DELETE SET NULL,
  name TEXT NOT NULL,
  description TEXT NOT NULL DEFAULT '',
  icon TEXT NOT NULL,
  iconColor TEXT NOT NULL,
  status TEXT NOT NULL DEFAULT 'ENABLE',
  ownerBy TEXT NOT NULL REFERENCES users,
  lastModifiedBy TEXT NOT NULL REFERENCES users,
  lastModifiedAt TEXT NOT NULL,
  recycledAt TEXT
);
CREATE INDEX applicationsOfTeam ON applications (teamId);

CREATE TABLE sections (
  id TEXT PRIMARY KEY,
  applicationId TEXT NOT NULL REFERENCES applications,
  name TEXT NOT NULL,
  defaultFlag INTEGER NOT NULL DEFAULT 0,
  hideFlag INTEGER NOT NULL DEFAULT 0,
  position INTEGER NOT NULL
);

-- The applications that an external collaborator was let into.
CREATE TABLE collaborations (
  applicationId TEXT NOT NULL REFERENCES applications,
  userId TEXT NOT NULL REFERENCES users,
  PRIMARY KEY (applicationId, userId)
);

CREATE TABLE starredApplications (
  userId TEXT NOT NULL REFERENCES users,
  applicationId TEXT NOT NULL REFERENCES applications,
  PRIMARY KEY (userId, applicationId)
);

CREATE TABLE openedApplications (
  userId TEXT NOT NULL REFERENCES users,
  applicationId TEXT NOT NULL REFERENCES applications,
  openedAt INTEGER NOT NULL,
  PRIMARY KEY (userId, applicationId)
);

CREATE TABLE messages (
  id TEXT PRIMARY KEY,
  userId TEXT NOT NULL REFERENCES users,
  organizationId TEXT REFERENCES organizations,
  type TEXT NOT NULL,
  event TEXT NOT NULL,
  readFlag INTEGER NOT NULL DEFAULT 0,
  data TEXT NOT NULL,
  detail TEXT NOT NULL,
  createdAt TEXT NOT NULL
);
CREATE INDEX messagesOfUser ON messages (userId, organizationId);

CREATE TABLE pushClients (
  userId TEXT NOT NULL REFERENCES users,
  clientId TEXT NOT NULL,
  PRIMARY KEY (userId, clientId)
);
`
