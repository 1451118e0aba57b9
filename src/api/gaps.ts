import type { PageResult, ApiReply } from './types/replies'
import type { Section, Worksheet, WorksheetRecord } from './types/worksheets'

/** The server may leave out what is empty, or send null for it. Here an answer gets the lists that callers go through. */
function inReply<T>(complete: (data: T) => T) {
  return (reply: ApiReply<T>): ApiReply<T> => ({ ...reply, data: complete(reply.data) })
}

export const withLists = inReply((worksheet: Worksheet): Worksheet => ({
  ...worksheet,
  components: worksheet.components ?? [],
  views: (worksheet.views ?? []).map((view) => ({ ...view, components: view.components ?? [] })),
}))

export const withEntries = inReply(({ records, total }: PageResult<Section>): PageResult<Section> => ({
  total,
  records: (records ?? []).map((section) => ({ ...section, worksheets: section.worksheets ?? [] })),
}))

export const withFields = inReply(
  ({ records, total }: PageResult<WorksheetRecord>): PageResult<WorksheetRecord> => ({
    total: total ?? 0,
    records: (records ?? []).map((record) => ({ ...record, fields: record.fields ?? {} })),
  }),
)
