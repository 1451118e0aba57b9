/** What happens to a worksheet's records, step by step. Columns are named as the fields that the code reads. */
export const processSchema = `
CREATE TABLE processes (
  id TEXT PRIMARY KEY,
  worksheetId TEXT NOT NULL REFERENCES worksheets ON DELETE CASCADE,
  name TEXT NOT NULL,
  triggerType TEXT NOT NULL,
  steps TEXT NOT NULL
);
CREATE INDEX processesOfWorksheet ON processes (worksheetId);

-- One record on its way through a process. It keeps its steps: a change of the process doesn't reach it any more.
CREATE TABLE processRuns (
  id TEXT PRIMARY KEY,
  processId TEXT NOT NULL,
  organizationId TEXT NOT NULL REFERENCES organizations,
  applicationId TEXT NOT NULL,
  worksheetId TEXT NOT NULL,
  recordId TEXT NOT NULL,
  -- None where a visitor has filled in a form.
  applicantId TEXT REFERENCES users,
  name TEXT NOT NULL,
  detail TEXT NOT NULL,
  triggerType TEXT NOT NULL,
  steps TEXT NOT NULL,
  step INTEGER NOT NULL,
  status TEXT NOT NULL,
  startedAt TEXT NOT NULL,
  lastModifiedAt TEXT NOT NULL
);
CREATE INDEX runsOfApplicant ON processRuns (applicantId, status);
CREATE INDEX runsOfRecord ON processRuns (recordId);

-- What one person has to do at a step. Whoever takes over from somebody gets a task of their own in the same seat.
CREATE TABLE processTasks (
  id TEXT PRIMARY KEY,
  runId TEXT NOT NULL REFERENCES processRuns,
  step INTEGER NOT NULL,
  seat INTEGER NOT NULL,
  returnTo TEXT REFERENCES processTasks,
  userId TEXT NOT NULL REFERENCES users,
  status TEXT NOT NULL,
  -- The title of the record, unless the step hides it.
  detail TEXT NOT NULL,
  context TEXT NOT NULL DEFAULT '',
  signature TEXT REFERENCES attachments,
  startedAt TEXT NOT NULL,
  lastModifiedAt TEXT NOT NULL
);
CREATE INDEX tasksOfRun ON processTasks (runId);
CREATE INDEX tasksOfUser ON processTasks (userId, status);
`
