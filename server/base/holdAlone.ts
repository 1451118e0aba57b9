import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'

/**
 * Holds a file for this process alone, until it ends in whatever way. False when another one holds it. The system
 * itself closes the socket of a process that was killed, so nothing is left to be cleared away by hand.
 *
 * Other processes can ask the one that holds the file to do something with it.
 */
export async function holdAlone(
  file: string,
  answer: (question: string) => string = () => '',
): Promise<boolean> {
  const address = addressOf(file)
  if (await listen(address, answer)) return true
  if ((await askHolder(file, '')) !== undefined) return false
  rmSync(address, { force: true })
  return listen(address, answer)
}

/** Undefined when no process holds the file. */
export function askHolder(file: string, question: string): Promise<string | undefined> {
  return new Promise((resolve) => {
    const socket = connect(addressOf(file), () => {
      socket.end(question)
      resolve(text(socket))
    })
    socket.once('error', () => resolve(undefined))
  })
}

function addressOf(file: string): string {
  const name = `data-${createHash('sha256').update(file).digest('hex').slice(0, 16)}`
  return process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`)
}

function listen(address: string, answer: (question: string) => string): Promise<boolean> {
  return new Promise((resolve) => {
    const server = createServer({ allowHalfOpen: true }, (socket) => {
      text(socket).then(
        (question) => socket.end(answer(question)),
        () => socket.destroy(),
      )
    })
    server.once('error', () => resolve(false))
    server.listen(address, () => resolve(true)).unref()
  })
}
