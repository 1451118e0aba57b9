import { range } from 'es-toolkit'
import { RequestFailure } from '@/api/client/requestFailure'
import type { FilterCondition } from '@/core/conditions/types'

/**
 * Answers with one of these refuse for good. After any other failure, such as a broken connection, the same question may be
 * answered the next time.
 */
const finalStatuses = range(400, 500).filter((status) => ![401, 408, 429].includes(status))

/** Refused lookups aren't shown: the user of a form can do nothing about them. */
export const quietWhenRefused = { ownWords: finalStatuses }

export const isFinalRefusal = (error: unknown) =>
  error instanceof RequestFailure && finalStatuses.includes(error.status)

/** What a default value looks up. Nothing where that is refused, as for a role that doesn't see the worksheet. */
export async function lookUp<Data>(asked: Promise<{ data: Data }>): Promise<Data | undefined> {
  try {
    return (await asked).data
  } catch (error) {
    if (isFinalRefusal(error)) return undefined
    throw error
  }
}

/** How many records are asked for, and which. */
export const lookupQuery = (conditions: readonly FilterCondition[], size: number) => ({
  page: 1,
  size,
  filters: conditions.length ? JSON.stringify(conditions) : '',
})
