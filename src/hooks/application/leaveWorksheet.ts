import { goBack, openPages, pageAddress, redirectTo } from '@/platform'

const applicationPath = 'pages/worksheets/index'

/** Leads from a worksheet that is gone to its application, loaded anew. No page about the worksheet stays below. */
export function leaveWorksheet(appId: string, worksheetId: string) {
  const first = openPages.findIndex(
    ({ route, query }) =>
      query.worksheetId === worksheetId || (route.path === applicationPath && query.appId === appId),
  )
  if (first >= 0 && first < openPages.length - 1) goBack(openPages.length - 1 - first)
  redirectTo(pageAddress(`/${applicationPath}`, { appId }))
}
