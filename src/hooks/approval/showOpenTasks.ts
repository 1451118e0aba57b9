import { homeAddress } from '@/config/addresses'
import { openPage, pageAddress, switchTab } from '@/platform'

/** What is left to do, once something is done. The Workbench lies below: without it, the phone's Back would leave the app. */
export function showOpenTasks() {
  switchTab(homeAddress)
  openPage(pageAddress('/pages/approval-processes/index', { type: 'todo' }))
}
