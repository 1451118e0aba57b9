import { spawn } from 'node:child_process'
import { readPort } from '../server/settings.ts'

/** The local server and the app side by side, both following every saved file. */
const commands = [['tsx', 'watch', '--clear-screen=false', 'server/main.ts'], ['vite']]

/** The server tells where the app is to be opened: here, not where it serves the built one. The app finds it at its port. */
const env = {
  ...process.env,
  APP_ADDRESS: 'http://127.0.0.1:4000/m/',
  VITE_LOCAL_SERVER: `http://127.0.0.1:${readPort()}`,
}

const children = commands.map(([command, ...args]) =>
  spawn(command!, args, { stdio: 'inherit', shell: process.platform === 'win32', env }),
)
/** Neither goes on without the other, or without this command. */
function stop() {
  for (const child of children) child.kill()
}
for (const child of children) child.on('exit', stop)
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, stop)
