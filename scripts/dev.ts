import { spawn } from 'node:child_process'

/** The local server and the app side by side, both following every saved file. */
const commands = [['tsx', 'watch', '--clear-screen=false', 'server/main.ts'], ['vite']]

const children = commands.map(([command, ...args]) =>
  spawn(command!, args, { stdio: 'inherit', shell: process.platform === 'win32' }),
)
for (const child of children) {
  child.on('exit', () => {
    for (const other of children) other.kill()
  })
}
