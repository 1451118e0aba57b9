/*
 * Runs the plugin's hook on a temporary folder under a mocked date, and checks which files each
 * pretended build leaves there. The builds share that folder and the list that the plugin keeps in
 * it, so each expectation depends on the builds before it and on their days.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { keepFormerFiles } from './keepFormerFiles.ts'

const dir = mkdtempSync(join(tmpdir(), 'former-files-'))
const day = 24 * 60 * 60 * 1000

afterEach(() => {
  vi.useRealTimers()
  rmSync(dir, { recursive: true })
})

test('what a build has replaced stays for a week, however old it was', () => {
  mkdirSync(join(dir, 'assets'))
  // The plugin writes its list into this folder but doesn't create it.
  mkdirSync(join(dir, '.vite'))
  const { writeBundle } = keepFormerFiles() as unknown as { writeBundle: (...build: object[]) => void }
  const build = (when: number, ...names: string[]) => {
    vi.setSystemTime(when * day)
    for (const name of names)
      for (const end of ['', '.br']) writeFileSync(join(dir, 'assets', name + end), '')
    writeBundle({ dir }, Object.fromEntries(names.map((name) => [`assets/${name}`, {}])))
    return readdirSync(join(dir, 'assets')).filter((name) => !name.endsWith('.br'))
  }
  build(0, 'app-1.js', 'same.js')
  expect(build(100, 'app-2.js', 'same.js')).toEqual(['app-1.js', 'app-2.js', 'same.js'])
  expect(build(106, 'app-3.js', 'same.js')).toEqual(['app-1.js', 'app-2.js', 'app-3.js', 'same.js'])
  // The first comes back for one build.
  build(108, 'app-1.js', 'same.js')
  // Its return on day 108 took app-1.js off the list, so its week starts anew on day 110. Counted
  // from day 100, it would be gone by now.
  expect(build(110, 'app-4.js', 'same.js')).toEqual([
    'app-1.js',
    'app-2.js',
    'app-3.js',
    'app-4.js',
    'same.js',
  ])
  // app-2.js was replaced on day 106, eight days ago, and app-3.js on day 108, only six days ago.
  expect(build(114, 'app-4.js', 'same.js')).toEqual(['app-1.js', 'app-3.js', 'app-4.js', 'same.js'])
  expect(build(118, 'app-4.js')).toEqual(['app-4.js', 'same.js'])
  // Two scripts and their .br twins: a compressed copy goes together with its original.
  expect(readdirSync(join(dir, 'assets'))).toHaveLength(4)
})
