import { goBack, openPages, pageAddress, readAddress, redirectTo } from '@/platform'

const applicationPath = 'pages/worksheets/index'

/** Leads from a worksheet that is gone to its application, loaded anew. No page about the worksheet stays below. */
export function leaveWorksheet(appId: string, worksheetId: string) {
  const first = openPages.findIndex(({ address }) => {
    // The address follows a page that has turned to another worksheet.
    const { path, query } = readAddress(address)
    return query.worksheetId === worksheetId || (path === applicationPath && query.appId === appId)
  })
  if (first >= 0 && first < openPages.length - 1) goBack(openPages.length - 1 - first)
  redirectTo(pageAddress(`/${applicationPath}`, { appId }))
}
