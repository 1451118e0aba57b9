import { createHash } from 'node:crypto'
import { readdirSync, rmSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { basename, dirname, join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { newId } from './ids.ts'

/**
 * Holds a file for this process alone, until it ends in whatever way. False when another one holds it. The path must be
 * the file's own, not that of a link to it.
 */
export async function holdAlone(file: string): Promise<boolean> {
  if (process.platform === 'win32') return holdByName(file)
  // Of several that start at the same moment, each may see another one and step back.
  for (let attempt = 0; attempt < 4; attempt++) {
    if (await holdBeside(file)) return true
    await setTimeout(200 * Math.random())
  }
  return false
}

/**
 * Whoever wants the file opens a socket of its own beside it, and only then looks for those of others: so two can't miss
 * each other. The system closes the socket of a process that was killed. Its name stays, but nobody answers there.
 */
async function holdBeside(file: string): Promise<boolean> {
  const folder = dirname(file)
  const start = `${basename(file)}.held-`
  const own = start + newId()
  const remove = (name: string) => rmSync(join(folder, name), { force: true })

  const server = await inFolder(folder, () => listen(own))
  for (const name of readdirSync(folder)) {
    if (!name.startsWith(start) || name === own) continue
    if (await inFolder(folder, () => answers(name))) {
      server.close()
      remove(own)
      return false
    }
    remove(name)
  }
  process.once('exit', () => remove(own))
  return true
}

/** Addresses of sockets must be short, so they are given without their folder. */
function inFolder<Result>(folder: string, work: () => Result): Result {
  const former = process.cwd()
  process.chdir(folder)
  try {
    return work()
  } finally {
    process.chdir(former)
  }
}

function listen(address: string): Promise<Server> {
  return new Promise((resolve, reject) => {
    const server = createServer((socket) => socket.destroy())
    server.once('error', reject)
    server.listen(address, () => resolve(server)).unref()
  })
}

function answers(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(address, () => {
      socket.destroy()
      resolve(true)
    })
    // Any other error, such as a refused permission, means that a process listens there.
    socket.once('error', ({ code = '' }: NodeJS.ErrnoException) =>
      resolve(!['ECONNREFUSED', 'ENOENT'].includes(code)),
    )
  })
}

/** There, a name belongs to one process, and goes with it. */
function holdByName(file: string): Promise<boolean> {
  const name = createHash('sha256').update(file).digest('hex')
  return listen(`\\\\.\\pipe\\${name}`).then(
    () => true,
    () => false,
  )
}
