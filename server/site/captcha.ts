import { randomInt } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { shuffle } from 'es-toolkit'
import { Hono } from 'hono'
import type { CaptchaResult } from '../../src/api/types/auth.ts'
import { readJson, type Fields } from '../base/fields.ts'
import { toLanguage } from '../base/language.ts'
import { digest, newId, newSecret } from '../base/ids.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { captchaTask } from './captchaTask.ts'

/** Long enough for a code that has to be sent again. */
const lifetime = 30 * 60 * 1000

/** The applications that the service knows. A ticket for public forms opens no account, nor the other way round. */
type Service = 'account' | 'form'

const script = readFileSync(new URL('captchaService.js', import.meta.url), 'utf8')

/** Plays the outside service that tells people from programs: its script, its tasks and its tickets. */
export function captchaRoutes({ db, now }: Platform) {
  const routes = new Hono()

  routes.get('/captcha/service.js', (c) => c.body(script, 200, { 'content-type': 'text/javascript' }))

  routes.get('/captcha/task.html', (c) => {
    const nonce = newSecret()
    return c.html(captchaTask(toLanguage(c.req.query('language') ?? '') ?? 'zh-hk', nonce), 200, {
      'cache-control': 'no-store',
      'content-security-policy': `default-src 'none'; connect-src 'self'; script-src 'nonce-${nonce}'; style-src 'nonce-${nonce}'`,
      'x-content-type-options': 'nosniff',
    })
  })

  routes.get('/captcha/task', (c) => {
    const service: Service = c.req.query('app') === 'form' ? 'form' : 'account'
    const id = newId()
    const summands: [number, number] = [randomInt(2, 10), randomInt(2, 10)]
    const answer = summands[0] + summands[1]
    const time = now().getTime()
    db.run('DELETE FROM captchas WHERE expiresAt < ?', [time])
    db.insert('captchas', { id, service, answer, expiresAt: time + lifetime })
    const lowest = answer - randomInt(0, 4)
    return c.json({ id, summands, choices: shuffle([0, 1, 2, 3].map((step) => lowest + step)) })
  })

  /** Each task can be answered once. */
  routes.post('/captcha/answer', async (c) => {
    const fields = await readJson(c)
    const [ticket, randstr] = [newSecret(), newId()]
    const key = [fields.text('id'), Number(fields.value('answer'))]
    const solved = db.run(
      'UPDATE captchas SET ticket = ?, randstr = ? WHERE id = ? AND answer = ? AND ticket IS NULL',
      [digest(ticket), randstr, ...key],
    )
    if (solved) return c.json<CaptchaResult>({ ret: 0, ticket, randstr })
    db.run('DELETE FROM captchas WHERE id = ? AND ticket IS NULL', [fields.text('id')])
    return c.json<CaptchaResult>({ ret: 1, ticket: '', randstr: '' })
  })

  return routes
}

/** A ticket opens one thing, as often as that is asked for. Without a purpose it is used up. */
export function demandCaptcha(
  { db, now }: Platform,
  fields: Fields,
  service: Service,
  purpose: string = newId(),
): void {
  const isValid = db.run(
    `UPDATE captchas SET purpose = ?
     WHERE ticket = ? AND randstr = ? AND service = ? AND expiresAt > ? AND (purpose IS NULL OR purpose = ?)`,
    [
      purpose,
      digest(fields.text('captchaAuthenticate')),
      fields.text('captchaToken'),
      service,
      now().getTime(),
      purpose,
    ],
  )
  if (!isValid) throw new Refusal(400, 'captchaFailed')
}
