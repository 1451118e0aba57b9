import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'

/** Where the packages of Debian can be installed. */
export const hasDebianPackages = () => existsSync('/usr/bin/apt-get') && process.getuid?.() === 0

export function installPackages(...names: string[]) {
  for (const step of [['update'], ['install', '-y', ...names]]) {
    // Another program may be installing something just now.
    spawnSync('apt-get', ['-qq', '-o', 'DPkg::Lock::Timeout=300', ...step], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  }
}
