import { tenant, worksheet } from '@/api/service'

type Query = Readonly<Record<string, string>>
type Question = [url: string, data?: object]

const definition = ({ appId = '', worksheetId = '' }: Query): Question[] => [
  [worksheet`/applications/${appId}`],
  [worksheet`/worksheets/${worksheetId}`, { applicationId: appId }],
]

const firstRecords = (worksheetId: string, viewId: string): Question => [
  worksheet`/worksheets/${worksheetId}/records`,
  { page: 1, size: 20, viewId, keywords: '', filters: '' },
]

/** By page, what those ask first that people mostly start on. They word it alike, or nothing is gained: a journey checks that. */
const questions: Record<string, (query: Query) => Question[]> = {
  // Told no page, the app finds out where its user starts.
  '': () => [[tenant`/organizations`]],
  'pages/worksheets/worksheet-table/index': ({
    worksheetId = '',
    viewId = '',
    viewType = 'TABLE',
    ...query
  }) => [
    ...(viewId && viewType === 'TABLE' ? [firstRecords(worksheetId, viewId)] : []),
    ...definition({ worksheetId, ...query }),
  ],
  'pages/worksheets/worksheet-form/index': ({ worksheetId = '', recordId, viewId = '', ...query }) => {
    // The page of an approval task finds out its record first.
    if (!recordId) return []
    return [
      ...definition({ worksheetId, ...query }),
      [worksheet`/worksheets/${worksheetId}/records/${recordId}`, { viewId }],
    ]
  },
  'pages/worksheets/worksheet-form/create': definition,
}

export function questionsOf(path: string, query: Query): Question[] {
  return questions[path]?.(query) ?? []
}
