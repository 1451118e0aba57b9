/*
 * Checks the lock on a data file with real sockets in a temporary folder, including one left
 * behind by a killed process.
 */
import { spawnSync } from 'node:child_process'
import { mkdtempSync, readdirSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { makeFile } from './dataFile.ts'
import { holdAlone } from './holdAlone.ts'

it('lets one have the file, whatever links lead there, and doesn’t wait for one that was killed', async () => {
  // The folder's name has 150 letters, so a socket address that included it would be too long for
  // the system.
  const folder = mkdtempSync(join(tmpdir(), `${'long-'.repeat(30)}`))
  try {
    const link = join(folder, 'link')
    symlinkSync(join(folder, 'data'), link)
    const killed = `require('net').createServer().listen('data.held-1', () => process.kill(process.pid, 'SIGKILL'))`
    spawnSync(process.execPath, ['-e', killed], { cwd: folder })
    expect(readdirSync(folder)).toContain('data.held-1')

    const atOnce = [link, join(folder, 'data'), link].map((path) => holdAlone(makeFile(path)))
    expect((await Promise.all(atOnce)).filter(Boolean)).toHaveLength(1)
    // The winner runs in this same process, and its socket still answers.
    expect(await holdAlone(makeFile(link))).toBe(false)
  } finally {
    rmSync(folder, { recursive: true })
  }
})
