import dayjs from 'dayjs'
import type { PublicFormDefinition } from '@/api/types/shares'
import { storage } from '@/platform'
import { submissionMark } from '@/session/formerPerson'

/** Phones keep the moment eight hours early, as JSON text. */
const early = 8
const keyOf = (shareId: string) => shareId + submissionMark

export function rememberSubmission(shareId: string, now = dayjs()) {
  storage.set(keyOf(shareId), JSON.stringify(now.subtract(early, 'hour').format()))
}

/** Tells when the form was sent from another window of this phone. */
export function onSentElsewhere(shareId: string, listener: () => void) {
  storage.watch(keyOf(shareId), listener)
}

/** Whether this phone has sent the form as often as it may. */
export function isUsedUp(
  shareId: string,
  { submitType }: Pick<PublicFormDefinition, 'submitType'>,
  now = dayjs(),
): boolean {
  const last = readLast(shareId)
  if (!last) return false
  if (submitType === 'ONLY_ONCE') return true
  return submitType === 'ONCE_A_DAY' && !now.isAfter(last.add(early, 'hour').add(1, 'day'))
}

function readLast(shareId: string) {
  try {
    const last = dayjs(JSON.parse(storage.get(keyOf(shareId))))
    return last.isValid() ? last : undefined
  } catch {
    return undefined
  }
}
