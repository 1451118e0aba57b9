/*
 * Runs small programs through createProgramRunner and checks what they may reach, which clock they
 * see and how they fail. Each call of `run` makes its own runner, and a rejection becomes a
 * "refused: …" text, so results and failures are compared in the same way.
 */
import { expect, it } from 'vitest'
import { createProgramRunner } from './programs.ts'

const run = (code: string, values = {}, timeZone = 'UTC') =>
  createProgramRunner({ timeZone })(code, values).catch((error: Error) => `refused: ${error.message}`)

it('a program calculates with the values it is given, and has nothing but the language', async () => {
  expect(await run('return $fields["a"] * 2', { a: 21 })).toBe(42)
  expect(await run('return (async () => [await $fields.words])()', { words: '</script>"`' })).toEqual([
    '</script>"`',
  ])
  // The length adds the six characters of "900000" to 900,000 others, hence 900,006.
  expect(await run('return "漢".repeat(900_000).length + "漢".repeat(900_000)')).toHaveLength(900_006)
  const ways = ['fetch', 'WebSocket', 'postMessage', 'process', 'require', 'indexedDB', 'document', 'parent']
  expect(await run(`return [${ways.map((way) => `typeof ${way}`)}]`)).toEqual(ways.map(() => 'undefined'))
  expect(await run('return import("node:fs").then(() => "reached")')).toMatch(/^refused: ReferenceError/)
})

it('a program reads the hours of the user’s clock, in summer and winter', async () => {
  const code = `
    const noon = (month) => new Date(Date.UTC(2026, month, 15, 12)).getHours()
    return [noon(0), noon(6), new Date(2026, 6, 15).toISOString()]`
  // Noon UTC is 7 in New York's winter and 8 in its summer. Local midnight on 15 July is 04:00 UTC
  // there, but 18:30 UTC of the day before in Kolkata, which is 5:30 ahead.
  expect(await run(code, {}, 'America/New_York')).toEqual([7, 8, '2026-07-15T04:00:00.000Z'])
  expect(await run(code, {}, 'Asia/Kolkata')).toEqual([17, 17, '2026-07-14T18:30:00.000Z'])
})

it.each([
  ['has a mistake', 'return (1', /SyntaxError/],
  ['fills the memory', 'const all = []; for (;;) all.push(new ArrayBuffer(10_000_000))', /memory/],
  ['gives too much', 'return "x".repeat(5_000_000)', /too large/],
  ['throws too much', 'throw "x".repeat(5_000_000)', /^.{1,600}$/],
  ['calls itself', 'const call = () => call(); call()', /stack/],
  ['waits for nothing', 'return new Promise(() => {})', /never/],
  ['never comes back from one call', 'return /(a+)+$/.test("a".repeat(40) + "b")', /aborted/],
])('a program that %s is refused, and others go on', async (_what, code, reason) => {
  // The timer beats only while this thread is free. More than 20 beats of 20 ms show that the
  // endless regular expression held up its own thread and not this one, for over 400 ms before it
  // was aborted.
  let beats = 0
  const clock = setInterval(() => beats++, 20)
  const [outcome, other] = await Promise.all([run(code), run('return 1')])
  clearInterval(clock)
  expect(outcome).toMatch(reason)
  expect(other).toBe(1)
  if (reason.source === 'aborted') expect(beats).toBeGreaterThan(20)
})
