import { takeAhead } from './answersAhead'

export interface HttpRequest {
  url: string
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE'
  /** Query fields of a GET, the body of any other verb. */
  data?: unknown
  header?: Record<string, string>
  dataType?: 'json' | 'text'
  responseType?: 'text' | 'blob'
  /** Milliseconds. */
  timeout?: number
  onUploadProgress?: (share: number) => void
  onDownloadProgress?: (loadedBytes: number, totalBytes: number) => void
  signal?: AbortSignal
}

/** What came back. Without an answer (no connection, time-out) there is no `statusCode`. */
export interface HttpAnswer {
  statusCode?: number
  data?: unknown
  header?: Record<string, string>
  errMsg?: string
}

/**
 * What platforms let the app send from another address. For any other header, the browser keeps the whole request back. At the
 * app's own address, those that a platform doesn't know do no harm.
 */
const headersForAll = ['authorization', 'x-tenant-id', 'accept-language', 'content-type']

const requestTimeout = 60_000
const timeoutMessage = 'request:fail timeout'

/** Sends one request. It never rejects: every status is an answer, and a failed transport is one without a status. */
export function sendRequest(request: HttpRequest): Promise<HttpAnswer> {
  const ahead = takeAhead(request)
  return ahead?.then((answer) => (isBroken(answer) ? send(request) : answer)) ?? send(request)
}

/** Whether to ask again. After a time-out, that could only double the wait. */
function isBroken({ statusCode, errMsg }: HttpAnswer): boolean {
  return !statusCode && errMsg !== timeoutMessage
}

function send(request: HttpRequest): Promise<HttpAnswer> {
  return new Promise<HttpAnswer>((resolve) => {
    const { method = 'GET', data, signal } = request
    const xhr = new XMLHttpRequest()
    const header = { ...request.header }

    xhr.open(method, method === 'GET' ? withQuery(request.url, data) : request.url)
    xhr.timeout = request.timeout ?? requestTimeout
    xhr.responseType = request.responseType === 'blob' ? 'blob' : 'text'

    const body = method === 'GET' ? undefined : encodeBody(data, header)
    const isAtHome = new URL(request.url, location.href).origin === location.origin
    for (const [name, value] of Object.entries(header))
      if (isAtHome || headersForAll.includes(name)) xhr.setRequestHeader(name, value)

    xhr.onload = () =>
      resolve({ statusCode: xhr.status, data: readBody(xhr, request.dataType), header: readHeader(xhr) })
    xhr.onerror = () => resolve({ errMsg: 'request:fail' })
    xhr.ontimeout = () => resolve({ errMsg: timeoutMessage })
    xhr.onabort = () => resolve({ errMsg: 'request:fail abort' })
    if (request.onUploadProgress) {
      xhr.upload.onprogress = (event) =>
        request.onUploadProgress!(event.total ? event.loaded / event.total : 0)
    }
    xhr.onprogress = (event) => request.onDownloadProgress?.(event.loaded, event.total)
    signal?.addEventListener('abort', () => xhr.abort(), { once: true })
    xhr.send(body)
  }).catch((error) => ({ errMsg: `request:fail ${error}` }))
}

/** A list gives one field for each of its elements; fields without a value are left out. */
function encodeFields(data: unknown): URLSearchParams {
  const fields = new URLSearchParams()
  for (const [name, value] of Object.entries(data ?? {})) {
    for (const item of Array.isArray(value) ? value : [value]) {
      if (item === undefined || item === null) continue
      fields.append(name, typeof item === 'object' ? JSON.stringify(item) : String(item))
    }
  }
  return fields
}

function withQuery(url: string, data: unknown) {
  const query = encodeFields(data).toString()
  if (!query) return url
  return url + (url.includes('?') ? '&' : '?') + query
}

function encodeBody(data: unknown, header: Record<string, string>): XMLHttpRequestBodyInit | undefined {
  const contentType = Object.keys(header).find((name) => name.toLowerCase() === 'content-type')
  if (data instanceof FormData) {
    // The browser names the boundary between the pieces itself.
    if (contentType) delete header[contentType]
    return data
  }
  if (data === undefined || typeof data === 'string' || data instanceof Blob) return data
  const isForm = contentType && header[contentType]!.includes('x-www-form-urlencoded')
  return isForm ? encodeFields(data) : JSON.stringify(data)
}

function readBody(xhr: XMLHttpRequest, dataType = 'json') {
  if (xhr.responseType === 'blob' || dataType !== 'json') return xhr.response
  try {
    return JSON.parse(xhr.response)
  } catch {
    return xhr.response
  }
}

function readHeader(xhr: XMLHttpRequest) {
  const lines = xhr
    .getAllResponseHeaders()
    .trim()
    .split(/[\r\n]+/)
  return Object.fromEntries(
    lines.filter(Boolean).map((line) => {
      const colon = line.indexOf(':')
      return [line.slice(0, colon).toLowerCase(), line.slice(colon + 1).trim()]
    }),
  )
}
