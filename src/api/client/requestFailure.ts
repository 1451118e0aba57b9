import type { ApiErrorBody } from '../types/replies'

/** Why a request brought no result. The user has been told, unless the caller asked to say it itself. */
export class RequestFailure extends Error {
  readonly status: number
  readonly body: ApiErrorBody
  /** What the user reads about it. */
  readonly words: string

  constructor(status: number, body: ApiErrorBody, words = body.message ?? '') {
    super(words || `The server answered with ${status}.`)
    this.name = 'RequestFailure'
    this.status = status
    this.body = body
    this.words = words
  }

  /** A number of the platform's own, for what no status can say: such as that an address is taken. */
  get code(): number {
    return Number(this.body.code)
  }

  /** The line was lost, or took too long. */
  get isUnanswered(): boolean {
    return 'errMsg' in this.body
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
