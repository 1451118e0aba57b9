import { spawn, type ChildProcess } from 'node:child_process'
import { createServer, type AddressInfo } from 'node:net'
import { findNamed, answerWithFile } from './inPage.ts'

const agent =
  'Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.5 Mobile/15E148 Safari/604.1'

/** How long something may take to appear. */
const patience = 15_000

export type WebKitPhone = Awaited<ReturnType<typeof openWebKit>>

/** A phone with WebKit, driven as its own automation offers it: Playwright's would need a browser of its own. */
export async function openWebKit(binary: string) {
  const screen = start('Xvfb', ['-displayfd', '3', '-screen', '0', '1000x1000x24'])
  const display = await firstWords(screen)
  const port = await findFreePort()
  const driver = start('WebKitWebDriver', [`--port=${port}`, '--host=127.0.0.1'], {
    DISPLAY: `:${display}`,
    // To this browser that is English.
    LC_ALL: 'C',
    // Inside a container the browser can't build one of its own.
    WEBKIT_DISABLE_SANDBOX_THIS_IS_DANGEROUS: '1',
  })

  async function call<Value>(method: string, path: string, body?: object): Promise<Value> {
    const answer = await fetch(`http://127.0.0.1:${port}${path}`, {
      method,
      body: body && JSON.stringify(body),
    })
    const { value } = (await answer.json()) as { value: Value & { error?: string; message?: string } }
    if (value?.error) throw new Error(`${value.error}: ${value.message}`)
    return value
  }

  const browserOptions = {
    binary,
    args: ['--automation', `--user-agent=${agent}`, '--time-zone=Asia/Hong_Kong'],
  }
  const wish = { browserName: 'MiniBrowser', 'webkitgtk:browserOptions': browserOptions }
  const { sessionId } = await eventually(() =>
    call<{ sessionId: string }>('POST', '/session', { capabilities: { alwaysMatch: wish } }),
  )
  const ask = <Value>(method: string, path: string, body?: object) =>
    call<Value>(method, `/session/${sessionId}${path}`, body)
  await ask('POST', '/window/rect', { x: 0, y: 0, width: 390, height: 900 })

  const run = <Value>(script: (...given: never[]) => Value, ...args: unknown[]) =>
    ask<Value>('POST', '/execute/sync', { script: `return (${script}).apply(null, arguments)`, args })

  /** The path of the latest button, link or input with that name, on the page or above it. */
  async function find(name: string) {
    const found = await run(findNamed, name)
    if (!found) throw new Error(`Nothing is called “${name}”`)
    return `/element/${Object.values(found)[0]}`
  }

  return {
    goto: (url: string) => ask('POST', '/url', { url }),
    back: () => ask('POST', '/back', {}),
    tap: (name: string) => eventually(async () => ask('POST', `${await find(name)}/click`, {})),
    type: (name: string, text: string) =>
      eventually(async () => ask('POST', `${await find(name)}/value`, { text })),

    /** Waits for words on the page on top, or above it. */
    see: (text: string) =>
      eventually(async () => {
        const shown = await run(() =>
          Array.from(
            document.querySelectorAll<HTMLElement>('.page:not(.page-below), .dialogs'),
            (layer) => layer.innerText,
          ).join(),
        )
        if (!shown.includes(text)) throw new Error(`“${text}” isn't there, but ${shown}`)
      }),

    /** What the phone gives whoever is asked for a file on this page. */
    offerFile: (name: string) => run(answerWithFile, name),

    async close() {
      await ask('DELETE', '').catch(() => {})
      end(driver)
      end(screen)
    },
  }
}

/** In a group of its own, with all that it starts itself. */
function start(program: string, args: string[], env = {}): ChildProcess {
  const child = spawn(program, args, {
    detached: true,
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    env: { ...process.env, ...env },
  })
  process.once('exit', () => end(child))
  return child
}

function end({ pid }: ChildProcess) {
  try {
    process.kill(-pid!)
  } catch {
    // It has ended by itself.
  }
}

const firstWords = ({ stdio }: ChildProcess) =>
  new Promise<string>((resolve) => stdio[3]!.once('data', (words) => resolve(String(words).trim())))

function findFreePort(): Promise<number> {
  return new Promise((resolve) => {
    const server = createServer().listen(0, '127.0.0.1', () => {
      const { port } = server.address() as AddressInfo
      server.close(() => resolve(port))
    })
  })
}

async function eventually<Value>(attempt: () => Promise<Value>): Promise<Value> {
  for (const deadline = Date.now() + patience; ;) {
    try {
      return await attempt()
    } catch (error) {
      if (Date.now() > deadline) throw error
      await new Promise((goOn) => setTimeout(goOn, 100))
    }
  }
}
