/*
 * Finds the words a user reads when a request is refused. A client's explain function looks
 * through the body first; where that gives undefined, describeStatus chooses a text by the status.
 */
import { t, type TextKey } from '@/locales'
import { networkType } from '@/platform'
import type { ApiErrorBody } from '../types/replies'

export interface Explanation {
  text: string
  /** Milliseconds; 3000 when not given. */
  duration?: number
}

const statusCodeMessages: Record<number, TextKey> = {
  400: 'codeMessage.failedToSubmit',
  403: 'codeMessage.accessDenied',
  404: 'codeMessage.resourceWasNotFound',
  405: 'codeMessage.notAllowed',
  408: 'codeMessage.requestTimeout',
  500: 'codeMessage.serviceError',
  501: 'codeMessage.notNetwork',
  502: 'codeMessage.networkError',
  503: 'codeMessage.serviceUnavailable',
  504: 'codeMessage.networkTimeout',
  505: 'codeMessage.notSupported',
}

/** For a refusal without words of its own. A phone that is offline says so where the status says little. */
export function describeStatus(status: number): string {
  const key = statusCodeMessages[status]
  // Only a status outside the table gets here: 409 may turn into the offline text, while 500 keeps
  // its own.
  if (!key && networkType() === 'none') return t('uniApp.networkDisconnectedTip')
  return t(key ?? 'codeMessage.failedToSubmit')
}

export function explainByMessage({ message, error }: ApiErrorBody) {
  return firstText(message, error)
}

export function explainByFields({ fieldErrors, detail, message, error }: ApiErrorBody) {
  // Only the first field error is told, and for half the usual time.
  const fieldError = fieldErrors?.[0]
  return fieldError ? { text: fieldError.message, duration: 1500 } : firstText(detail, message, error)
}

function firstText(...candidates: unknown[]): Explanation | undefined {
  // Passes over empty strings and whatever is not text, such as an object in detail.
  const text = candidates.find((candidate) => candidate && typeof candidate === 'string')
  return text ? { text: text as string } : undefined
}
