import { tenant, worksheet } from './service'

type Question = [url: string, data: object | undefined]

/** What a start asks first. The page does so before the app is there, and the app takes the answers, so both word it here. */
export const organizationsQuestion = (query?: object): Question => [tenant`/organizations`, query]

export const applicationQuestion = (applicationId: string): Question => [
  worksheet`/applications/${applicationId}`,
  undefined,
]

export const worksheetQuestion = (worksheetId: string, query: object): Question => [
  worksheet`/worksheets/${worksheetId}`,
  query,
]

export const recordQuestion = (worksheetId: string, recordId: string, query: object): Question => [
  worksheet`/worksheets/${worksheetId}/records/${recordId}`,
  query,
]

export const recordsQuestion = (worksheetId: string, query: object): Question => [
  worksheet`/worksheets/${worksheetId}/records`,
  query,
]

export const starredQuestion = (): Question => [worksheet`/star_applications`, undefined]

export const applicationsQuestion = (query: object): Question => [worksheet`/applications`, query]

export const recentQuestion = (query: object): Question => [
  worksheet`/applications/get_recently_accessed`,
  query,
]

export const groupsQuestion = (query: object): Question => [worksheet`/application_groups`, query]

/** A list without a search or a filter. */
export const plainList = { size: 20, keywords: '', filters: '' }

/** As much of each list as the Workbench shows. */
export const workbenchPages = {
  app: { page: 1, size: 1000 },
  recently: { page: 1, size: 8 },
  group: { page: 1, size: 200 },
}
