import { RequestFailure } from '@/api/client/requestFailure'
import { t } from '@/locales'
import { toast } from '@/platform'
import { showWork } from './showWork'

/**
 * Whether it is gone now, with a word about it. What an earlier try has deleted whose answer was lost, or somebody else, is
 * gone as well: the user reads just that, and the page goes on as after any deletion.
 */
export async function showDeletion(
  request: Promise<unknown>,
  success = t('common.deleteSuccessful'),
): Promise<boolean> {
  const isDeleted = await showWork(request.then(() => true).catch(findGone))
  if (isDeleted) toast(success, { icon: 'success' })
  return isDeleted !== undefined
}

function findGone(error: unknown): false {
  if (error instanceof RequestFailure && error.status === 404) return false
  throw error
}
