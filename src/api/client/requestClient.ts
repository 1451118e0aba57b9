import { getRuntimeConfig } from '@/config/siteConfiguration'
import { sendRequest, toast, type HttpRequest } from '@/platform'
import type { ApiErrorBody, ApiReply, PageResult } from '../types/replies'
import { readAnswer, unpackRefusal } from './answer'
import { describeStatus, type Explanation } from './failures'
import { RequestFailure } from './requestFailure'
import { session, type TokenRecord } from './session'
import { createTokenQueue } from './tokenQueue'

interface OwnWords {
  /** The caller tells the user itself what went wrong: always, or when the refusal has one of these statuses or codes. */
  ownWords?: true | readonly number[]
}

export type RequestOptions = Pick<HttpRequest, 'header' | 'responseType' | 'signal'> & OwnWords
export interface ClientRequest extends HttpRequest, OwnWords {
  /** Asks for a stored file. What the platform makes for the occasion, such as an export, it may refuse inside a 200. */
  isStored?: boolean
}

export interface ClientSettings {
  endpoint: 'endpoint.default' | 'endpoint.auth'
  /** Sent with every request to our servers. */
  header(): Record<string, string>
  /** Sends no token, also where the phone has one. */
  isAnonymous?: boolean
  /** The words that a refusal brought itself. */
  explain(body: ApiErrorBody): Explanation | undefined
  /** Without it, an expired access token is a failure like any other. */
  renewToken?(refused?: string): Promise<TokenRecord | undefined>
}

/** Speaks to one of the two servers. A call gives the reply's body, or tells the user why not and rejects with a RequestFailure. */
export class RequestClient {
  private readonly settings: ClientSettings
  private readonly withNewToken

  constructor(settings: ClientSettings) {
    this.settings = settings
    this.withNewToken = settings.renewToken && createTokenQueue(settings.renewToken)
  }

  get<T>(url: string, data: object = {}, options?: RequestOptions) {
    return this.request<ApiReply<T>>({ ...options, url, data, method: 'GET' })
  }

  /** Where a list is empty, the server may send null for it. */
  async getList<Item>(url: string, data?: object, options?: RequestOptions): Promise<ApiReply<Item[]>> {
    const reply = await this.get<Item[] | null>(url, data, options)
    return { ...reply, data: reply.data ?? [] }
  }

  /** One page of a list. */
  async getPage<Item>(
    url: string,
    data?: object,
    options?: RequestOptions,
  ): Promise<ApiReply<PageResult<Item>>> {
    const reply = await this.get<Partial<PageResult<Item>> | null>(url, data, options)
    return { ...reply, data: { records: reply.data?.records ?? [], total: reply.data?.total ?? 0 } }
  }

  post<T>(url: string, data: object = {}, options?: RequestOptions) {
    return this.request<ApiReply<T>>({ ...options, url, data, method: 'POST' })
  }

  put<T>(url: string, data: object = {}, options?: RequestOptions) {
    return this.request<ApiReply<T>>({ ...options, url, data, method: 'PUT' })
  }

  delete<T>(url: string, data: object = {}, options?: RequestOptions) {
    return this.request<ApiReply<T>>({ ...options, url, data, method: 'DELETE' })
  }

  request<Body>(request: ClientRequest): Promise<Body> {
    const url = isCompleteURL(request.url)
      ? request.url
      : getRuntimeConfig(this.settings.endpoint) + request.url
    const token = this.settings.isAnonymous ? null : session.token()
    const header = {
      // A question without a body needs none, and a foreign server would have to allow it.
      ...(request.method !== 'GET' && { 'content-type': 'application/json' }),
      ...(isOurs(url) && { ...this.settings.header(), ...bearer(token) }),
      ...request.header,
    }
    return this.send({ ...request, url, header })
  }

  /** An expired token is replaced once; a second refusal is final. */
  private async send<Body>(request: ClientRequest, isLast = false): Promise<Body> {
    const answer = await unpackRefusal(await sendRequest(request), request.isStored)
    const { succeeded, status, body } = readAnswer(answer)
    if (succeeded) return body as Body

    const { text = describeStatus(status), duration = 3000 } = this.settings.explain(body) ?? {}
    const failure = new RequestFailure(status, body, text)
    if (status === 401 && !isLast && this.withNewToken && isOurs(request.url)) {
      return this.withNewToken(
        request.header?.authorization?.replace('Bearer ', ''),
        (token) => this.send({ ...request, header: { ...request.header, ...bearer(token) } }, true),
        failure,
      )
    }
    if (!isToldByCaller(failure, request)) toast(text, { duration })
    throw failure
  }
}

/** What the caller has broken off itself needs no words, either. */
function isToldByCaller({ status, code }: RequestFailure, { ownWords = [], signal }: ClientRequest): boolean {
  if (ownWords === true || signal?.aborted) return true
  return ownWords.includes(status) || ownWords.includes(code)
}

function bearer(token: TokenRecord | null): Record<string, string> {
  return token ? { authorization: `Bearer ${token.accessToken}` } : {}
}

export function isCompleteURL(url: string): boolean {
  return /^https?:\/\/[\w.]/i.test(url)
}

/** Tokens and organizations are the business of our two servers only. */
export function isOurs(url: string): boolean {
  if (!isCompleteURL(url)) return true
  const servers = [getRuntimeConfig('endpoint.default'), getRuntimeConfig('endpoint.auth')]
  return servers.filter(isCompleteURL).some((server) => new URL(server).origin === new URL(url).origin)
}
