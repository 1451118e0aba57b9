import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/**
 * Holds a file for this process alone, until it ends in whatever way. False when another one holds it. The system
 * itself closes the socket of a process that was killed, so nothing is left to be cleared away by hand.
 */
export async function holdAlone(file: string): Promise<boolean> {
  const name = `data-${createHash('sha256').update(file).digest('hex').slice(0, 16)}`
  const address = process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`)
  if (await listen(address)) return true
  if (await answers(address)) return false
  rmSync(address, { force: true })
  return listen(address)
}

function listen(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const server = createServer((socket) => socket.destroy())
    server.once('error', () => resolve(false))
    server.listen(address, () => resolve(true)).unref()
  })
}

function answers(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(address, () => resolve(true))
    socket.once('error', () => resolve(false)).unref()
  })
}
