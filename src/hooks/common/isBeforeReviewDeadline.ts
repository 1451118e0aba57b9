import dayjs from 'dayjs'
import { useWorkbenchStore } from '@/stores/workbench'

/** Some entries stay hidden until the day that the Workbench's store names. */
export function isBeforeReviewDeadline(): boolean {
  return dayjs().isBefore(useWorkbenchStore().reviewDeadline)
}
