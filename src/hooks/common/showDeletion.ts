import { RequestFailure } from '@/api/client/requestFailure'
import { t } from '@/locales'
import { toast } from '@/platform'
import { showWork } from './showWork'

/**
 * Waits for a deletion and says how it went. True also after a 404, which the user reads as such: it was deleted by somebody
 * else, or by an earlier try whose answer was lost.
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
