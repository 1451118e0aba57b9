// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { setRuntimeConfig } from '@/config/siteConfiguration'
import { setAppLocale } from '@/locales'
import type { HttpAnswer, HttpRequest } from '@/platform'
import { dialogs, modals } from '@/platform/dialogs/dialogs'
import { ApplicationApi } from '../ApplicationApi'
import { AuthApi } from '../AuthApi'
import { fetchFile } from '../fetchFile'
import { UploadApi } from '../UploadApi'
import { accountRequest } from './accountRequest'
import { apiRequest } from './apiRequest'
import { authRequest } from './authRequest'
import { quietly, RequestFailure } from './requestFailure'
import { provideSession, type TokenRecord } from './session'

/**
 * Vitest lifts vi.mock above the imports, and vi.hoisted lifts this object with it, so the mocked
 * module can use it. Each test puts in its own answer; requests keeps what was sent, in order.
 */
const server = vi.hoisted(() => ({
  answer: (() => ({})) as (request: HttpRequest) => HttpAnswer | Promise<HttpAnswer>,
  requests: [] as HttpRequest[],
}))

// Only the sending is replaced: clients, reading of answers and token renewal run their real code.
vi.mock('@/platform/device/http', () => ({
  sendRequest: async (request: HttpRequest) => {
    // Noted before it is answered, so that a request still waiting already counts.
    server.requests.push(request)
    return server.answer(request)
  },
}))

const isTokenRequest = ({ url }: HttpRequest) => url.endsWith('/oauth2/v1/token')
const success = (data: unknown): HttpAnswer => ({ statusCode: 200, data: { code: 200, data, message: '' } })
const expired = (data: object = {}): HttpAnswer => ({ statusCode: 401, data })
const tokens = (name: string) => ({ access_token: name, refresh_token: `refresh ${name}` })
const asFile = (data: object) => new Blob([JSON.stringify(data)])
/**
 * Turns a rejection into the body of its refusal, so that several calls can be awaited together
 * and each compared with its own.
 */
const outcome = (call: Promise<unknown>) =>
  call.then(
    () => 'success',
    (failure: RequestFailure) => failure.body,
  )

let token: TokenRecord | null
/**
 * Forgets the token as well, since later steps of a renewal look at the session again.
 */
const logout = vi.fn(() => void (token = null))

beforeEach(async () => {
  await setAppLocale('en')
  setRuntimeConfig({ endpoint: { default: 'https://main.example', auth: 'https://auth.example' } })
  server.requests = []
  dialogs.toast = undefined
  modals.length = 0
  logout.mockClear()
  token = { accessToken: 'old', refreshToken: 'refresh old' }
  // Provided anew each time, because a test below puts a session of its own in place.
  provideSession({
    token: () => token,
    latestToken: () => token,
    // The assignment's value is the new record, which refresh hands on to the waiting calls.
    saveToken: (answer) => (token = { accessToken: answer.access_token, refreshToken: answer.refresh_token }),
    tenantId: () => 'tenant 1',
    logout,
  })
})

describe('an expired access token', () => {
  // Grants and refuses with the request's own address, so a mixed-up answer would show.
  const byToken = (request: HttpRequest) =>
    request.header?.authorization === 'Bearer new' ? success(request.url) : expired({ message: request.url })

  it('is replaced once for all clients; calls that waited are sent again first, each gets its own answer', async () => {
    let grant!: (answer: HttpAnswer) => void
    const granted = new Promise<HttpAnswer>((resolve) => (grant = resolve))
    server.answer = (request) => (isTokenRequest(request) ? granted : byToken(request))

    const calls = [apiRequest.get('/first')]
    await vi.waitFor(() => expect(server.requests.some(isTokenRequest)).toBe(true))
    // Sent only once the renewal is under way: these three are refused as well and have to wait
    // for it.
    calls.push(apiRequest.post('/second'), apiRequest.get('/third'), accountRequest.get('/account'))
    // Five: /first, the token request, /second, /third and /account.
    await vi.waitFor(() => expect(server.requests).toHaveLength(5))
    grant({ statusCode: 200, data: tokens('new') })

    expect((await Promise.all(calls)).map(({ data }) => data)).toEqual([
      'https://main.example/first',
      'https://main.example/second',
      'https://main.example/third',
      'https://auth.example/account',
    ])
    expect(server.requests.filter(isTokenRequest).map(({ data }) => data)).toEqual([
      {
        client_id: 'itfdd-pm',
        grant_type: 'refresh_token',
        scope: 'openid offline_access',
        refresh_token: 'refresh old',
      },
    ])
    // The first five went out with the old token or asked for the new one. The account call is
    // left out, as accountRequest has a token queue of its own.
    const sentAgain = server.requests.slice(5).filter(({ url }) => url.startsWith('https://main'))
    // The server's address takes 20 characters, so slice(20) leaves the path.
    expect(sentAgain.map(({ url }) => url.slice(20))).toEqual(['/second', '/third', '/first'])
    expect(token).toEqual({ accessToken: 'new', refreshToken: 'refresh new' })
  })

  it.each([
    { refusal: { error: 'invalid_grant', error_description: 'Invalid refresh token' }, notice: true },
    { refusal: { data: { error_description: 'Offline user session not found' } }, notice: true },
    { refusal: { message: 'refused: invalid_grant' }, signsOut: true },
    { refusal: { error: 'server_error' }, toast: 'server_error' },
  ])('that cannot be replaced ($refusal) ends each call with its own refusal', async (example) => {
    server.answer = (request) => (isTokenRequest(request) ? expired(example.refusal) : byToken(request))
    const calls = [apiRequest.get('/first'), apiRequest.get('/second')]
    expect(await Promise.all(calls.map(outcome))).toEqual([
      { message: 'https://main.example/first' },
      { message: 'https://main.example/second' },
    ])
    // With a notice, nobody is signed out yet: explain waits for the modal first.
    expect(logout).toHaveBeenCalledTimes(example.signsOut ? 1 : 0)
    expect(modals).toHaveLength(example.notice ? 1 : 0)
    // The two calls show no toast, since their refusals go to the token queue; only the words of
    // the failed renewal can appear.
    expect(dialogs.toast?.text).toBe(example.toast)
    if (!example.notice) return

    expect(modals[0]?.options).toMatchObject({ title: 'Notice', showCancel: false })
    // The session still has the refused refresh token after the notice, so explain now signs out.
    modals[0]!.answer(true)
    await vi.waitFor(() => expect(logout).toHaveBeenCalledTimes(1))
  })

  it('is not renewed again for a call whose refusal comes late', async () => {
    let refuse!: (answer: HttpAnswer) => void
    const late = new Promise<HttpAnswer>((resolve) => (refuse = resolve))
    server.answer = (request) => {
      if (isTokenRequest(request)) return { statusCode: 200, data: tokens('new') }
      // Only the try with the old token is held back; the second goes through byToken.
      const isFirstTry = request.url.endsWith('/slow') && request.header?.authorization === 'Bearer old'
      return isFirstTry ? late : byToken(request)
    }
    const slow = apiRequest.get('/slow')
    await apiRequest.get('/quick')
    // By now the session has the token 'new' while this refusal concerns 'old', so refresh returns
    // the new one without asking the server.
    refuse(expired())
    await slow
    expect(server.requests.filter(isTokenRequest)).toHaveLength(1)
  })

  it('is replaced before a file is sent again', async () => {
    server.answer = (request) =>
      isTokenRequest(request) ? { statusCode: 200, data: tokens('new') } : byToken(request)
    const { code } = await UploadApi.getInstance().upload(new Blob(['a']), 'AVATARS')
    expect([code, server.requests.length]).toEqual([200, 3])
  })

  it('signs out without a refresh token, and gives up when the new token is refused too', async () => {
    server.answer = (request) =>
      isTokenRequest(request) ? { statusCode: 200, data: tokens('useless') } : expired({ message: 'no' })
    expect(await outcome(apiRequest.get('/first'))).toEqual({ message: 'no' })
    // /first, the token, /first again; that last try has isLast set, so its 401 is final.
    expect(server.requests).toHaveLength(3)
    expect(dialogs.toast?.text).toBe('no')

    // Without a token the request goes out with no authorization, is refused, and refresh signs
    // out, as it has nothing to renew with.
    token = null
    expect(await outcome(apiRequest.get('/first'))).toEqual({ message: 'no' })
    expect(logout).toHaveBeenCalledTimes(1)
  })

  it('is not renewed twice when another window of the app was faster', async () => {
    server.answer = byToken
    provideSession({
      token: () => token,
      // The new token appears when it is asked for, as if another window had just stored it; the
      // first try still got the old one from token().
      latestToken: () => (token = { accessToken: 'new', refreshToken: 'refresh new' }),
      saveToken: () => token!,
      tenantId: () => '',
      logout,
    })
    await apiRequest.get('/first')
    expect(server.requests.map(({ url }) => url.slice(20))).toEqual(['/first', '/first'])
  })

  it('may have been replaced by another window at the same moment', async () => {
    server.answer = (request) => {
      if (!isTokenRequest(request)) return byToken(request)
      // Changes the session between the question and its refusal, so refresh finds another refresh
      // token than it sent and uses that record.
      token = { accessToken: 'new', refreshToken: 'refresh new' }
      return { statusCode: 400, data: { error_description: 'Invalid refresh token' } }
    }
    expect(await outcome(apiRequest.get('/first'))).toBe('success')
    expect(modals).toEqual([])
  })

  it('stays forgotten when the user signed out while it was being replaced', async () => {
    server.answer = (request) => {
      if (!isTokenRequest(request)) return expired()
      // The session is empty before the answer arrives; refresh compares refresh tokens and does
      // not save the new one.
      logout()
      return { statusCode: 200, data: tokens('new') }
    }
    await outcome(apiRequest.get('/first'))
    expect(token).toBeNull()
  })
})

describe('a failed call', () => {
  const fields = { fieldErrors: [{ message: 'Too long' }, { message: 'Too short' }], message: 'Invalid' }

  // An answer without a status counts as 500. Inside a 200, the code '500' lies between 401 and
  // 600 and becomes the status, while 40007 lies outside and gives 400, hence the text about the
  // input. A 401 for authRequest is final, as that client has no renewToken.
  it.each<[string, typeof apiRequest, HttpAnswer, string | undefined]>([
    ['names the first field', apiRequest, { statusCode: 400, data: fields }, 'Too long'],
    ['prefers the detail', apiRequest, { statusCode: 500, data: { detail: 'a', message: 'b' } }, 'a'],
    ['reads the message', accountRequest, { statusCode: 400, data: { ...fields, detail: 'a' } }, 'Invalid'],
    ['reads the error', authRequest, { statusCode: 403, data: { error: 'denied' } }, 'denied'],
    [
      'falls back to the status',
      apiRequest,
      { statusCode: 404, data: '' },
      'Request error, resource not found',
    ],
    ['without an answer', apiRequest, { errMsg: 'request:fail' }, 'Service error, please try again'],
    [
      'that got a web page',
      apiRequest,
      { statusCode: 200, data: '<html>' },
      'Service error, please try again',
    ],
    ['with a status of its own', apiRequest, { statusCode: 409, data: { message: 'b' } }, 'b'],
    ['to sign in', authRequest, { statusCode: 401, data: { message: 'b' } }, 'b'],
    ['inside a 200', apiRequest, { statusCode: 200, data: { code: '500', message: 'b' } }, 'b'],
    [
      'inside a 200 without words',
      accountRequest,
      { statusCode: 200, data: { code: 40007 } },
      'Failed to submit, please check your input',
    ],
    ['for a file', apiRequest, { statusCode: 403, data: asFile({ message: 'b' }) }, 'b'],
    [
      'for a file, inside a 200',
      apiRequest,
      { statusCode: 200, data: asFile({ code: 5, message: 'b' }) },
      'b',
    ],
  ])('%s', async (_, client, answer, toast) => {
    server.answer = () => answer
    expect(await outcome(client.post('/first'))).not.toBe('success')
    expect(dialogs.toast?.text).toBe(toast)
    expect(server.requests).toHaveLength(1)
  })

  it('tells of a missing network where the status says nothing', async () => {
    // Offline for one reading only, so later tests are not affected.
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
    // 409 is not in the table and the body has no words, so describeStatus looks at the network.
    server.answer = () => ({ statusCode: 409, data: {} })
    await outcome(apiRequest.get('/first'))
    expect(dialogs.toast?.text).toBe('The network is not connected, please connect and try again')
  })
})

it('leaves what it expects to the caller, and lets nobody swallow a bug', async () => {
  server.answer = () => ({ statusCode: 400, data: { code: 40007, message: 'taken' } })
  // The status is 400; what matches here is the code 40007 in the body.
  const refusal = await apiRequest.get('/a', {}, { ownWords: [40007] }).catch((failure) => failure)
  expect([refusal, refusal.code, dialogs.toast]).toEqual([expect.any(RequestFailure), 40007, undefined])
  // Without ownWords the same refusal does show a toast, so this has to come after the check
  // above.
  expect(await quietly(apiRequest.get('/a'))).toBeUndefined()
  await expect(quietly(Promise.reject(new TypeError('bug')))).rejects.toThrow('bug')
})

it('a file that holds data arrives as it is, a stored one even if it reads like a refusal', async () => {
  // Without a message, the code alone does not make it a refusal.
  server.answer = () => ({ statusCode: 200, data: asFile({ code: 5 }) })
  expect(await apiRequest.get('/a')).toBeInstanceOf(Blob)
  server.answer = () => ({ statusCode: 200, data: asFile({ code: 5, message: 'b' }) })
  expect(await fetchFile('https://store.example/a.json')).toBeInstanceOf(Blob)
  // The same 200 as for the stored file, but here the body is unpacked: code 5 with a message
  // counts as 400.
  await expect(apiRequest.get('/exports/a')).rejects.toBeInstanceOf(RequestFailure)
})

it.each([null, {}, { records: null, total: null }])('an empty list may arrive as %j', async (nothing) => {
  server.answer = () => success(nothing)
  expect((await apiRequest.getPage('/a')).data).toEqual({ records: [], total: 0 })
  server.answer = () => success(null)
  expect((await ApplicationApi.getInstance().getStarApplication()).data).toEqual([])
})

describe('a request', () => {
  // Where the address is undefined, the default takes over and the url must go out unchanged.
  // Another port is another origin, so 8443 gets no token. An address inside a query counts for
  // nothing, whichever server it names.
  it.each([
    ['/own', 'https://main.example/own', true],
    ['https://auth.example/own', 'https://auth.example/own', true],
    ['HTTPS://main.example:8443/other', 'HTTPS://main.example:8443/other', false],
    ['https://elsewhere.example/?from=https://main.example', undefined, false],
    ['/go?to=https://elsewhere.example', 'https://main.example/go?to=https://elsewhere.example', true],
  ])('to %s carries token and organization only to our servers', async (url, address = url, isOurs) => {
    server.answer = () => success(null)
    await apiRequest.get(url)
    const [{ url: sentTo, header }] = server.requests as [HttpRequest]
    expect(sentTo).toBe(address)
    expect([header?.authorization, header?.['x-tenant-id']]).toEqual(
      isOurs ? ['Bearer old', 'tenant 1'] : [undefined, undefined],
    )
  })

  it("speaks the user's language, encodes ids in its path and asks for tokens with a form", async () => {
    server.answer = () => success(null)
    await setAppLocale('zh-Hant')
    await ApplicationApi.getInstance().find('../a?b')
    await AuthApi.getInstance().login({
      client_id: 'itfdd-pm',
      grant_type: 'password',
      login_method: 'username',
      username: 'a',
      password: 'b c',
    })
    const [find, login] = server.requests as [HttpRequest, HttpRequest]
    // Encoded, the slash and the question mark stay inside the id and cannot change the path.
    expect(find.url).toBe('https://main.example/worksheet/api/v1/t/applications/..%2Fa%3Fb')
    expect(find.header?.['accept-language']).toBe('zh-HK;q=0.9,en;q=0.8,zh-CN;q=0.7')
    // The caller's header is spread last in RequestClient.request, so the form type can replace
    // JSON.
    expect(login.header?.['content-type']).toBe('application/x-www-form-urlencoded')
    expect(login.header).not.toHaveProperty('x-tenant-id')
  })
})
