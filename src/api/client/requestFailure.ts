import type { ApiErrorBody } from '../types/replies'

/** Why a request brought no result. The user has been told, unless the caller asked to say it itself. */
export class RequestFailure extends Error {
  readonly status: number
  readonly body: ApiErrorBody

  constructor(status: number, body: ApiErrorBody) {
    super(body.message || body.error || `The server answered with ${status}.`)
    this.name = 'RequestFailure'
    this.status = status
    this.body = body
  }

  /** The server's own code, by which callers tell refusals apart. */
  get code(): number {
    return Number(this.body.code ?? this.status)
  }
}

/** For calls that end where they fail: nothing comes back, and the page goes on. A bug is still thrown. */
export async function quietly<T>(work: Promise<T>): Promise<T | undefined> {
  try {
    return await work
  } catch (error) {
    if (error instanceof RequestFailure) return undefined
    throw error
  }
}
