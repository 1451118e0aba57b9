/*
 * Runs programs through the sandbox module's runProgram in a real Chromium page and checks what
 * they return, how they fail and what they can reach. A local server delivers a bare app page, the
 * transpiled module and the frame page, and notes requests for other addresses in `requests`. One
 * page, opened in beforeAll, serves all the tests, and so does that list, so the last test judges
 * the network traffic of the whole run.
 */
import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { chromium, type Browser, type Page } from 'playwright-core'
import ts from 'typescript'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { contentPolicyOf } from '../server/site/contentPolicy.ts'
import type { ProgramRunner } from '../src/core/formulas/index.ts'

const source = readFileSync(new URL('../src/platform/sandbox.ts', import.meta.url), 'utf8')
/**
 * import.meta.env is filled in by Vite, which isn't involved here, so the base path is put in as
 * text before the types are stripped.
 */
const { outputText } = ts.transpileModule(source.replace('import.meta.env.BASE_URL', '"/"'), {
  compilerOptions: { target: ts.ScriptTarget.ES2022, module: ts.ModuleKind.ESNext },
})
const frame = readFileSync(new URL('../public/static/program.html', import.meta.url), 'utf8')
/**
 * The empty icon keeps the browser from asking for one, which would end up in `requests`. The
 * module's exports go onto window, where `run` looks for runProgram.
 */
const app =
  '<!doctype html><link rel="icon" href="data:,"><body><script type="module">import * as sandbox from "/sandbox.js"; Object.assign(window, sandbox)</script>'

/** The pages have the policies with which the app is delivered. */
const pages: Record<string, string> = { '/': app, '/static/program.html': frame }

const requests: string[] = []
const server = createServer((request, response) => {
  if (request.url === '/sandbox.js') {
    response.setHeader('content-type', 'text/javascript').end(outputText)
  } else if (pages[request.url!]) {
    const page = pages[request.url!]!
    response.setHeader('content-type', 'text/html')
    response.setHeader('content-security-policy', contentPolicyOf(request.url!, page)).end(page)
  } else {
    requests.push(request.url!)
    // Any origin may read this reply, so a fetch that got through would succeed instead of failing
    // at CORS.
    response.setHeader('access-control-allow-origin', '*').end('export default 1')
  }
})
// A WebSocket handshake arrives as an upgrade and bypasses the handler above, so it is noted here.
server.on('upgrade', (request, socket) => {
  requests.push(request.url!)
  socket.destroy()
})

let browser: Browser
let page: Page
let origin: string

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  browser = await chromium.launch({ executablePath: inject('chromiumPath') })
  page = await browser.newPage()
  await page.goto(origin)
  await page.evaluate(() => {
    localStorage.setItem('token', 'secret')
    document.cookie = 'token=secret'
  })
})
afterAll(async () => {
  await browser?.close()
  server.close()
})

/**
 * A rejection becomes a string inside the page, so tests compare refusals and results alike as
 * plain values.
 */
const run = (code: string, values = {}) =>
  page.evaluate(
    ([code, values]) =>
      (window as never as { runProgram: ProgramRunner })
        .runProgram(code, values)
        .catch((error: Error) => `refused: ${error.message}`),
    [code, values] as const,
  )

test('a program calculates with the values it is given', async () => {
  expect(await run('return $fields["a"] * 2', { a: 21 })).toBe(42)
  expect(await run('return $fields.words', { words: '</script>"`' })).toBe('</script>"`')
  // Await is a syntax error at a program's top level, which is why the attempts below are wrapped
  // in an async function.
  expect(await run('const answer = await later; return answer')).toMatch(/^refused: SyntaxError/)
})

test('a result that would bring the page down stays behind', async () => {
  const huge = '"x".repeat(5_000_000)'
  expect(await run(`return ${huge}`)).toBe('refused: Error: The result is too large')
  // What toJSON gives is the result, so the five million hidden characters don't count.
  expect(await run(`return { hidden: ${huge}, toJSON: () => 1 }`)).toBe(1)
  expect(await run(`postMessage({ result: ${huge} })`)).toMatch(/^refused: ReferenceError: postMessage/)
  const errors = await run(`throw ${huge}`)
  expect(String(errors).length).toBeLessThan(600)
})

test('a program that never ends is stopped, and the page goes on', async () => {
  // It isn't awaited yet: the second program must return 1 while this one is still looping.
  const endless = run('while (true);')
  expect(await run('return 1')).toBe(1)
  expect(await endless).toBe('refused: The program took too long')
})

test('a program reaches neither the network nor the app', async () => {
  // Each attempt has to throw or reject when it is blocked, because only that counts as closed.
  // The nested worker would fail silently, so a timer rejects for it after 500 ms.
  const attempts: Record<string, string> = {
    fetch: `await fetch('${origin}/fetch')`,
    XMLHttpRequest: `const request = new XMLHttpRequest(); request.open('GET', '${origin}/xhr', false); request.send()`,
    WebSocket: `await new Promise((open, fail) => Object.assign(new WebSocket('${origin.replace('http', 'ws')}/socket'), { onopen: open, onerror: fail }))`,
    EventSource: `await new Promise((open, fail) => Object.assign(new EventSource('${origin}/events'), { onopen: open, onerror: fail }))`,
    importScripts: `importScripts('${origin}/script')`,
    import: `await import('${origin}/module')`,
    worker: `await new Promise((open, fail) => Object.assign(new Worker('${origin}/worker'), { onmessage: open, onerror: fail }))`,
    nested: `const url = URL.createObjectURL(new Blob(["fetch('${origin}/nested').then(() => postMessage(1), () => close())"]));
      await new Promise((open, fail) => { new Worker(url).onmessage = open; setTimeout(fail, 500) })`,
    database: `await new Promise((open, fail) => Object.assign(indexedDB.open('app'), { onsuccess: open, onerror: fail }))`,
    caches: `await caches.keys()`,
    storage: `localStorage.getItem('token')`,
    page: `document.cookie`,
    opener: `parent.document`,
  }
  const outcomes = await Promise.all(
    Object.entries(attempts).map(async ([name, code]) => [
      name,
      await run(`return (async () => { try { ${code}; return 'reached' } catch { return 'closed' } })()`),
    ]),
  )
  expect(Object.fromEntries(outcomes)).toEqual(
    Object.fromEntries(Object.keys(attempts).map((name) => [name, 'closed'])),
  )
  // The page's own request does arrive, which proves that the list works and that its lack of
  // other entries means something.
  await page.evaluate(() => fetch('/the-app-itself'))
  expect(requests).toEqual(['/the-app-itself'])
})
