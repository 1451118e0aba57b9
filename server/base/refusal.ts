import type { ContentfulStatusCode } from 'hono/utils/http-status'
import type { ApiErrorBody } from '../../src/api/types/replies.ts'
import type { AppLocale } from '../../src/core/context.ts'
import { texts, type TextName } from './texts.ts'

interface RefusalDetails {
  /** What callers tell the refusal by, where its status says too little. */
  code?: number
  /** The input that is to blame. */
  field?: string
  /** What people know it by, where the message names it. */
  fieldName?: string
}

/** Thrown anywhere in a request to end it; the caller's language is chosen when it is answered. */
export class Refusal extends Error {
  readonly status: ContentfulStatusCode
  readonly text: TextName
  readonly details: RefusalDetails

  constructor(status: ContentfulStatusCode, text: TextName, details: RefusalDetails = {}) {
    super(text)
    this.status = status
    this.text = text
    this.details = details
  }

  body(language: AppLocale): ApiErrorBody {
    const { code = this.status * 100, field, fieldName = '' } = this.details
    const message = texts[this.text][language].replace('{field}', () => fieldName)
    return field ? { code, message, fieldErrors: [{ field, message }] } : { code, message }
  }
}
