import {
  applicationQuestion,
  applicationsQuestion,
  groupsQuestion,
  organizationsQuestion,
  plainList,
  recentQuestion,
  recordQuestion,
  recordsQuestion,
  starredQuestion,
  workbenchPages,
  worksheetQuestion,
} from '@/api/firstQuestions'

type Query = Readonly<Record<string, string>>
type Question = ReturnType<typeof recordsQuestion>

const definition = ({ appId = '', worksheetId = '' }: Query): Question[] => [
  applicationQuestion(appId),
  worksheetQuestion(worksheetId, { applicationId: appId }),
]

const workbench = (): Question[] => [
  starredQuestion(),
  applicationsQuestion(workbenchPages.app),
  recentQuestion(workbenchPages.recently),
  groupsQuestion(workbenchPages.group),
]

/** By page, what those ask first that people mostly start on. */
const questions: Record<string, (query: Query) => Question[]> = {
  // Told no page, the app finds out where its user starts. That is mostly the Workbench.
  '': () => [organizationsQuestion(), ...workbench()],
  'pages/workbench/home/index': workbench,
  'pages/worksheets/worksheet-table/index': ({
    worksheetId = '',
    viewId = '',
    viewType = 'TABLE',
    ...query
  }) => [
    ...(viewId && viewType === 'TABLE'
      ? [recordsQuestion(worksheetId, { ...plainList, page: 1, viewId })]
      : []),
    ...definition({ worksheetId, ...query }),
  ],
  'pages/worksheets/worksheet-form/index': ({ worksheetId = '', recordId, viewId = '', ...query }) => {
    // The page of an approval task finds out its record first.
    if (!recordId) return []
    return [...definition({ worksheetId, ...query }), recordQuestion(worksheetId, recordId, { viewId })]
  },
  'pages/worksheets/worksheet-form/create': definition,
}

export function questionsOf(path: string, query: Query): Question[] {
  return questions[path]?.(query) ?? []
}
