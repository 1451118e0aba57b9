import type { TokenRecord } from './session'

type Line = ((token: TokenRecord | undefined) => void)[]

/**
 * Lets refused calls wait for one new token. Once it is there, those that waited are sent again in the order in which
 * they came, and the call that asked for it last. Without a new token each call ends with its own refusal.
 */
export function createTokenQueue(renewToken: (refused?: string) => Promise<TokenRecord | undefined>) {
  let waiting: Line | undefined

  /** `refused`: the access token that the call was sent with. */
  return async function withNewToken<T>(
    refused: string | undefined,
    sendAgain: (token: TokenRecord) => Promise<T>,
    refusal: unknown,
  ): Promise<T> {
    const proceed = (token: TokenRecord | undefined) => (token ? sendAgain(token) : Promise.reject(refusal))
    if (waiting) {
      const line = waiting
      return new Promise((resolve) => line.push((token) => resolve(proceed(token))))
    }

    const line: Line = (waiting = [])
    const token = await renewToken(refused)
    waiting = undefined
    for (const next of line) next(token)
    return proceed(token)
  }
}
