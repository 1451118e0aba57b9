/*
 * Tests signing in, one-time codes, repeated requests and changes of the own account against a
 * demo server. Each test gets a fresh server and a clock that moves only when the test moves it,
 * so waits and expiries of hours or weeks take no time. `demo.token` and `demo.call` start without
 * a session, `demo.signIn` gives a call that has one, and `demo.control` hands over the codes that
 * a user would receive. Within a test the order counts: used codes, wrong tries and elapsed time
 * carry over to the next step.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { emailOf, password } from './demo/people.ts'
import { startDemo } from './testClient.ts'

let demo: ReturnType<typeof startDemo>
/**
 * In milliseconds. The server's `now` reads it at each call, so `clock += …` takes effect at once.
 */
let clock: number

beforeEach(() => {
  // Date.UTC counts months from 0, so 4 is May.
  clock = Date.UTC(2024, 4, 1)
  demo = startDemo({ now: () => new Date(clock) })
})

const grace = { grant_type: 'password', username: emailOf('grace'), password }

describe('the token endpoint', () => {
  it('takes an e-mail address or a phone number with its prefix', async () => {
    for (const username of [emailOf('grace'), 'Grace@Harbour.example', '85261234501']) {
      expect(await demo.token({ ...grace, username })).toMatchObject({
        status: 200,
        body: { access_token: expect.any(String), refresh_token: expect.any(String) },
      })
    }
  })

  it('refuses a wrong password in the language of the caller', async () => {
    const wrong = { ...grace, password: 'harbour2023' }
    // zh-CN has the highest weight, 0.9, so the message has to come in simplified characters and
    // not in the traditional ones of zh-HK.
    const answer = await demo.token(wrong, { 'accept-language': 'zh-CN;q=0.9,zh-HK;q=0.8,en;q=0.7' })
    expect(answer).toEqual({ status: 401, body: { code: 40100, message: '用户名或密码错误' } })
  })

  it('takes the code that the host app got for its user, once', async () => {
    const form = {
      grant_type: 'social_code',
      registration_id: 'Tavly',
      code: demo.control.issueHostAppCode('budi'),
    }
    // The same form goes out twice, so only the used code can explain the second answer.
    expect((await demo.token(form)).status).toBe(200)
    expect((await demo.token(form)).status).toBe(401)
  })

  it('renews a sign-in again when the answer was lost, for a minute, and not after a month of silence', async () => {
    const renew = (refresh_token: string) => demo.token({ grant_type: 'refresh_token', refresh_token })
    const me = async (token: string) => {
      const headers = { authorization: `Bearer ${token}`, 'x-tenant-id': 'harbour' }
      return (await demo.call('GET /tenant/api/v1/t/users/me', undefined, headers)).status
    }
    const first = (await demo.token(grace)).body
    // The same refresh token is used twice, as by a client that never got the first answer.
    const second = (await renew(first.refresh_token)).body
    const other = (await renew(first.refresh_token)).body
    // The renewal ends the old access token. The repeat mustn't end what the first renewal gave,
    // so both new tokens work.
    expect([
      await me(first.access_token),
      await me(second.access_token),
      await me(other.access_token),
    ]).toEqual([401, 200, 200])

    // One second past the minute in which a used refresh token may come again.
    clock += 61 * 1000
    expect(await renew(first.refresh_token)).toEqual({
      status: 401,
      body: { error: 'invalid_grant', error_description: 'Invalid refresh token' },
    })
    // An unknown token is refused with another description than one that was used up.
    expect((await renew('gone.token')).body.error_description).toBe('Offline user session not found')

    // Three hours later the access token has run out, and the refresh token is used for a third
    // pair. That one then lies idle for 31 days.
    clock += 3 * 60 * 60 * 1000
    expect(await me(second.access_token)).toBe(401)
    const third = (await renew(second.refresh_token)).body
    clock += 31 * 24 * 60 * 60 * 1000
    expect((await renew(third.refresh_token)).status).toBe(401)
  })
})

describe('who guesses', () => {
  const wrong = { ...grace, password: 'harbour2023' }
  const day = 24 * 60 * 60 * 1000

  it('waits longer after each wrong password, whichever of the account’s names is used', async () => {
    const names = [grace.username, '85261234501', 'Grace@harbour.example']
    let guesses = 0
    // Six hours in steps of 30 seconds make 720 tries. Only a 401 counts as a guess, since a try
    // during the wait gets 429 and learns nothing about the password.
    for (const end = clock + day / 4; clock < end; clock += 30 * 1000) {
      // Moves on to the next name after each counted guess. If every name had its own count, the
      // waits would grow more slowly and more guesses would fit in.
      const { status } = await demo.token({ ...wrong, username: names[guesses % 3]! })
      if (status === 401) guesses++
    }
    // The two bounds hold the waits in place: they grow enough to let through at most 24 of the
    // 720 tries, but don't shut the account after the first few.
    expect(guesses).toBeGreaterThan(10)
    expect(guesses).toBeLessThan(25)
    // During the wait even the right password is turned away. A day later it works again.
    expect((await demo.token(grace)).status).toBe(429)
    clock += day
    expect((await demo.token(grace)).status).toBe(200)
    // The owner's sign-in clears the account.
    expect([(await demo.token(wrong)).status, (await demo.token(wrong)).status]).toEqual([401, 429])
    // These are 300 milliseconds. They are enough after a single wrong password, which shows that
    // the earlier guesses no longer count.
    clock += 300
    expect((await demo.token(grace)).status).toBe(200)
  })

  it('gets no further by asking for new codes', async () => {
    const form = { type: 'RESET_PASSWORD', accountType: 'EMAIL', email: emailOf('grace'), code: '000000' }
    let guesses = 0
    let codes = 0
    // Six hours in steps of a minute make 360 rounds, each with a request for a new code and a
    // guess. The captcha is solved anew each time, so a used one can't be what stops the requests.
    for (const end = clock + day / 4; clock < end; clock += 60 * 1000) {
      const captcha = await demo.solveCaptcha()
      if ((await demo.call('POST /api/auth/otp/apply', { ...form, ...captcha })).status === 200) codes++
      // Counts the guesses that were looked at, not the right ones: verify tells right from wrong
      // in `data`.
      if ((await demo.call('POST /api/auth/otp/verify', form)).status === 200) guesses++
    }
    // At most 24 of the 360 rounds may get through, for guesses and for codes alike. Compared as a
    // pair, a failure shows which of the two went over.
    expect([guesses < 25, codes < 25]).toEqual([true, true])
  })
})

describe('one-time codes', () => {
  // Solves a new captcha for each request, so that the tests below can fail only for the reason
  // they are about.
  const apply = async (form: object) =>
    demo.call('POST /api/auth/otp/apply', { ...form, ...(await demo.solveCaptcha()) })
  const phone = '85291234567'

  it('sign in a phone number, which gets its account on the way', async () => {
    const request = { type: 'LOGIN', accountType: 'PHONE', phone }
    await apply(request)
    const code = demo.control.lastOneTimeCode() ?? ''
    // The x keeps the guess from matching a code of digits by chance.
    expect((await demo.call('POST /api/auth/otp/verify', { ...request, code: '000000x' })).body.data).toBe(
      false,
    )
    clock += 1000
    // Verifying doesn't use the code up: it still serves as the password of the sign-in below.
    expect((await demo.call('POST /api/auth/otp/verify', { ...request, code })).body.data).toBe(true)

    const form = { grant_type: 'otp', username: phone, password: code }
    const { body } = await demo.token(form)
    const me = await demo.call('GET /tenant/api/v1/t/users/me', undefined, {
      authorization: `Bearer ${body.access_token}`,
    })
    // The number comes back in its parts: '85291234567' is prefix '852' and mobile '91234567'.
    expect(me.body.data).toMatchObject({ mobilePrefix: '852', mobile: '91234567', phone })
    // A code works once.
    expect((await demo.token(form)).status).toBe(400)
  })

  it('open nothing else than what they were asked for, and not for ever', async () => {
    await apply({ type: 'LOGIN', accountType: 'PHONE', phone: '85261234501' })
    const reset = { accountType: 'PHONE', phone: '85261234501', password: 'newpass12' }
    const code = demo.control.lastOneTimeCode()
    // The code is right and so is the phone number, but it was asked for to sign in and not to
    // reset a password.
    expect((await demo.call('POST /api/auth/reset_password', { ...reset, code })).status).toBe(400)

    await apply({ type: 'RESET_PASSWORD', accountType: 'PHONE', phone: '85261234501' })
    // Eleven minutes are more than a code lasts. The code read afterwards is still the one sent
    // before.
    clock += 11 * 60 * 1000
    const late = demo.control.lastOneTimeCode()
    expect((await demo.call('POST /api/auth/reset_password', { ...reset, code: late })).status).toBe(400)
  })

  it('are sent for a captcha that was solved for them', async () => {
    const request = (email: string, captcha: object) =>
      demo.call('POST /api/auth/otp/apply', { type: 'REGISTER', accountType: 'EMAIL', email, ...captcha })
    const captcha = await demo.solveCaptcha()
    // The four requests run one after the other, and their order matters. The first has no captcha
    // and the second one that was solved for 'form'. The third ties its captcha to its address, so
    // the fourth is refused with the same captcha for another address.
    const statuses = [
      await request('lena@home.example', {}),
      await request('lena@home.example', await demo.solveCaptcha('form')),
      await request('lena@home.example', captcha),
      await request('liam@home.example', captcha),
    ].map(({ status }) => status)
    expect(statuses).toEqual([400, 400, 200, 400])

    // The same people get another code without another task.
    clock += 60 * 1000
    expect((await request('lena@home.example', captcha)).status).toBe(200)

    // The task asks for the sum of two numbers. A wrong answer uses it up, so the right sum gets
    // the same refusal afterwards.
    const { id, summands } = (await demo.call('GET /captcha/task')).body
    const answer = (number: number) => demo.call('POST /captcha/answer', { id, answer: number })
    expect((await answer(0)).body.ret).toBe(1)
    expect((await answer(summands[0] + summands[1])).body.ret).toBe(1)
  })

  // Each row holds the end of the test's title, the request and the code expected in the body. The
  // last one gets 40100 because `apply` calls without a session, and cancelling needs a signed-in
  // user.
  it.each([
    [
      'an e-mail address that is registered',
      { type: 'REGISTER', accountType: 'EMAIL', email: emailOf('budi') },
      40007,
    ],
    [
      'a phone number that is registered',
      { type: 'CHANGE_PHONE', accountType: 'PHONE', phone: '85261234502' },
      40006,
    ],
    ['what is no e-mail address', { type: 'CHANGE_EMAIL', email: 'lena@home' }, 40000],
    ['what is no phone number', { type: 'LOGIN', accountType: 'PHONE', phone: '852123' }, 40000],
    [
      'an account that does not exist',
      { type: 'RESET_PASSWORD', accountType: 'EMAIL', email: 'x@y.example' },
      40000,
    ],
    [
      'a stranger who wants to cancel',
      { type: 'CANCELLATION', accountType: 'EMAIL', email: emailOf('budi') },
      40100,
    ],
  ])('are not sent to %s', async (_, form, code) => {
    expect((await apply(form)).body.code).toBe(code)
    // Each row has its own server, so a code found here could come only from this request.
    expect(demo.control.lastOneTimeCode()).toBeUndefined()
  })

  it('register a new account', async () => {
    const form = { type: 'REGISTER', accountType: 'EMAIL', email: 'lena@home.example' }
    await apply(form)
    const account = { ...form, code: demo.control.lastOneTimeCode() }
    // A password that is refused mustn't cost the code: the next call succeeds with the same one.
    expect((await demo.call('POST /api/auth/register', { ...account, password: 'short1' })).status).toBe(400)
    expect((await demo.call('POST /api/auth/register', { ...account, password: 'letters12' })).status).toBe(
      200,
    )
    expect((await demo.token({ ...grace, username: form.email, password: 'letters12' })).status).toBe(200)
  })
})

describe('a lost answer', () => {
  const email = 'lena@home.example'
  const phone = { accountType: 'PHONE', mobilePrefix: '852', mobile: '91234567', phone: '85291234567' }
  const next = { newPassword: 'Harbour25', confirmPassword: 'Harbour25' }

  // The fourth entry names the field that carries the proof. Where it is missing, the proof is a
  // one-time code in `code`, which the test asks for first.
  it.each<[string, string, object, string?]>([
    ['registers', 'POST /api/auth/register', { type: 'REGISTER', email, password: 'letters12' }],
    [
      'sets a forgotten password',
      'POST /api/auth/reset_password',
      { type: 'RESET_PASSWORD', email: emailOf('noah'), password: 'letters12' },
    ],
    ['changes a phone number', 'POST /api/v1/u/account/phone', { type: 'CHANGE_PHONE', ...phone }],
    ['changes an e-mail address', 'POST /api/v1/u/account/email', { type: 'CHANGE_EMAIL', email }],
    ['changes a password', 'POST /api/v1/u/account/password', next, 'password'],
    [
      'cancels an account',
      'POST /api/v1/u/account/cancellation',
      { type: 'CANCELLATION', sendType: 'EMAIL' },
    ],
  ])('can be asked for again by whoever %s, with the same key and secret', async (_, route, form, secret) => {
    // Two sessions of one user: the first makes the change, the second shows what becomes of the
    // others.
    const [call, elsewhere] = [await demo.signIn('noah'), await demo.signIn('noah')]
    let right = password
    if (!secret) {
      await call('POST /api/auth/otp/apply', { ...form, ...(await demo.solveCaptcha()) })
      right = demo.control.lastOneTimeCode()!
    }
    const send = async (value: string, key: string) => {
      // Five seconds before each try let the wait after a wrong one pass. Otherwise a refusal
      // could be due to the wait and not to the key or the secret.
      clock += 5000
      const body = { ...form, [secret ?? 'code']: value }
      return (await call(route, body, { 'idempotency-key': key })).status
    }
    // By the second call the code is used up or the old password replaced. The same key with the
    // same secret succeeds all the same.
    expect([await send(right, 'one'), await send(right, 'one')]).toEqual([200, 200])
    // A cancelled account answers a repeat with success before it looks at any code, so the
    // refusals below don't apply to it.
    if (route.endsWith('cancellation')) return
    // A new password signs out whoever may have learned the old one.
    const { status } = await elsewhere('GET /tenant/api/v1/t/users/me')
    // Holds for both routes that end in 'password', the forgotten one and the changed one. The
    // other changes leave the second session open.
    expect(status).toBe(route.endsWith('password') ? 401 : 200)
    // First the right key with a wrong secret, then the right secret with another key: neither is
    // enough alone.
    expect([await send('000000', 'one'), await send(right, 'other')]).toEqual([400, 400])
    // Ten minutes later the repeat counts as a new request, and its secret is no longer good.
    clock += 10 * 60 * 1000
    expect(await send(right, 'one')).toBe(400)
  })

  it('lets nobody in by the same key who doesn’t know the code', async () => {
    await demo.call('POST /api/auth/otp/apply', { type: 'LOGIN', ...phone, ...(await demo.solveCaptcha()) })
    const form = { grant_type: 'otp', username: phone.phone }
    const signIn = async (code: string, key: string) => {
      clock += 5000
      return demo.token({ ...form, password: code }, { 'idempotency-key': key })
    }
    const code = demo.control.lastOneTimeCode()!
    const answers = [await signIn(code, 'one'), await signIn(code, 'one')]
    const names = answers.map(({ body }) =>
      demo.call('GET /tenant/api/v1/t/users/me', undefined, { authorization: `Bearer ${body.access_token}` }),
    )
    // The number is new, so signing in creates its account. Both tokens have to lead to one id,
    // which shows that the repeat didn't make a second account.
    expect(new Set((await Promise.all(names)).map(({ body }) => body.data.id)).size).toBe(1)
    expect([(await signIn('000000', 'one')).status, (await signIn(code, 'other')).status]).toEqual([400, 400])
  })
})

describe('the own account', () => {
  const passwordRoute = 'POST /api/v1/u/account/password'

  it('gets a new password only from someone who knows the old one or has shown a code', async () => {
    const call = await demo.signIn('grace')
    const withOld = { newPassword: 'Harbour25', confirmPassword: 'Harbour25' }
    // The capital W is deliberate: the route reads both spellings.
    const withCode = { newPassWord: 'Harbour26', confirmPassword: 'Harbour26' }
    expect((await call(passwordRoute, { ...withOld, password: 'wrong' })).status).toBe(400)
    clock += 1000
    expect((await call(passwordRoute, { ...withOld, password })).status).toBe(200)
    // Neither the old password nor a verified code stands behind this request.
    expect((await call(passwordRoute, withCode)).status).toBe(403)

    const request = { type: 'CHANGE_PASSWORD', email: emailOf('grace') }
    await call('POST /api/auth/otp/apply', { ...request, ...(await demo.solveCaptcha()) })
    // The request for a new password carries no code itself. It relies on this call having
    // verified one shortly before.
    await call('POST /api/auth/otp/verify', { ...request, code: demo.control.lastOneTimeCode() })
    expect((await call(passwordRoute, withCode)).status).toBe(200)
    expect((await demo.token({ ...grace, password: 'Harbour26' })).status).toBe(200)
  })

  it('changes its phone number with the code that the new number got', async () => {
    const call = await demo.signIn('noah')
    const form = { type: 'CHANGE_PHONE', accountType: 'PHONE', mobilePrefix: '65', mobile: '81234567' }
    const captcha = await demo.solveCaptcha()
    // The code is asked for under the whole number. The change sends '65' and '81234567' apart,
    // and the route has to join them to the same number, or the code wouldn't be found.
    await call('POST /api/auth/otp/apply', { ...form, ...captcha, phone: '6581234567' })
    expect((await call('POST /api/v1/u/account/phone', { ...form, code: 'wrong' })).status).toBe(400)
    clock += 1000
    await call('POST /api/v1/u/account/phone', { ...form, code: demo.control.lastOneTimeCode() })
    expect((await call('GET /tenant/api/v1/t/users/me')).body.data.phone).toBe('6581234567')
  })

  it('is cancelled, never by an owner of a team, and ends everywhere, also when the second step never comes', async () => {
    const owner = await demo.signIn('grace')
    const check = 'POST /tenant/api/v1/t/users/cancellation_check'
    // Grace still owns a team, which rules out cancelling.
    expect((await owner(check, {})).body.data).toEqual({ enable: false, teamCounts: 1 })

    const other = await demo.signIn('budi', 'harbour')
    const call = await demo.signIn('budi', 'harbour')
    const request = { type: 'CANCELLATION', sendType: 'PHONE' }
    // The tenant side's step is refused as long as the account itself hasn't been cancelled.
    expect((await call('POST /tenant/api/v1/t/users/cancellation', {})).status).toBe(403)
    await call('POST /api/auth/otp/apply', { ...request, ...(await demo.solveCaptcha()) })
    const code = demo.control.lastOneTimeCode()
    expect((await call('POST /api/v1/u/account/cancellation', { ...request, code })).status).toBe(200)

    const organizations = 'GET /tenant/api/v1/t/organizations'
    // The other session ends at once. The one that cancelled goes on for a moment, but finds no
    // organizations and can't create one. After 61 seconds it is over too, without the second
    // step.
    expect((await other(organizations)).status).toBe(401)
    expect((await call(organizations)).body.data.total).toBe(0)
    expect((await call('POST /tenant/api/v1/t/organizations', { name: 'Nobody’s' })).status).toBe(404)
    clock += 61 * 1000
    expect((await call(organizations)).status).toBe(401)

    expect((await demo.token({ ...grace, username: emailOf('budi') })).status).toBe(401)
    // The address stays taken: it can't be registered again, and the refusal gives the reason.
    const again = { type: 'REGISTER', accountType: 'EMAIL', email: emailOf('budi') }
    const refusal = await demo.call('POST /api/auth/otp/apply', { ...again, ...(await demo.solveCaptcha()) })
    expect(refusal.body).toMatchObject({ message: expect.stringContaining('was cancelled') })
  })
})
