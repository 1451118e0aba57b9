/**
 * Defines the table of print templates, whose rows are deleted together with their worksheet.
 */
export const exportSchema = `
-- What a printed record shows: a template names some of its fields.
CREATE TABLE printTemplates (
  id TEXT PRIMARY KEY,
  worksheetId TEXT NOT NULL REFERENCES worksheets ON DELETE CASCADE,
  name TEXT NOT NULL,
  attachmentId TEXT NOT NULL REFERENCES attachments,
  componentIds TEXT NOT NULL
);
`
