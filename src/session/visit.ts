import { openPages } from '@/platform'

const firstPages = /^pages\/(share\/(form|public)|use-agreement|settings\/about)\//

/** Whether the window was opened for what anybody may see: a form, view or record by its link, or a published text. */
export const isVisit = () =>
  firstPages.test(openPages[0]?.route.path ?? '') && openPages.every(({ route }) => route.open)
