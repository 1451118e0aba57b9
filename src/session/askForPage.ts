import { apiRequest } from '@/api/client/apiRequest'
import { worksheet } from '@/api/service'
import { readAddress } from '@/platform'

type Query = Readonly<Record<string, string>>
type Question = [url: string, data?: object]

const definition = ({ appId = '', worksheetId = '' }: Query): Question[] => [
  [worksheet`/applications/${appId}`],
  [worksheet`/worksheets/${worksheetId}`, { applicationId: appId }],
]

/** What the pages ask first that people mostly start on. They word it alike, or nothing is gained. */
const questions: Record<string, (query: Query) => Question[]> = {
  'pages/worksheets/worksheet-table/index': ({ worksheetId = '', viewId = '', ...query }) => [
    ...(viewId ? [firstRecords(worksheetId, viewId)] : []),
    ...definition({ worksheetId, ...query }),
  ],
  'pages/worksheets/worksheet-form/index': ({ worksheetId = '', recordId = '', viewId = '', ...query }) => [
    ...definition({ worksheetId, ...query }),
    [worksheet`/worksheets/${worksheetId}/records/${recordId}`, { viewId }],
  ],
  'pages/worksheets/worksheet-form/create': definition,
}

const firstRecords = (worksheetId: string, viewId: string): Question => [
  worksheet`/worksheets/${worksheetId}/records`,
  { page: 1, size: 20, viewId, keywords: '', filters: '' },
]

/** The script of a page is still on its way to the phone: what it will ask can be asked meanwhile. */
export function askForPage(address: string) {
  const { path, query } = readAddress(address)
  for (const [url, data] of questions[path]?.(query) ?? []) apiRequest.askAhead(url, data)
}
