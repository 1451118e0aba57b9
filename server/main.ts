import { existsSync, mkdirSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { serve } from '@hono/node-server'
import { createPlatform } from './app.ts'
import { holdAlone } from './base/holdAlone.ts'
import { accountTable } from './demo/accountTable.ts'
import { seedDemo } from './demo/seed.ts'
import { webAppRoutes } from './site/webApp.ts'

const checkout = fileURLToPath(new URL('..', import.meta.url))
const port = Number(process.env.PORT ?? 4100)
const dataFile = resolve(checkout, process.env.DATA_FILE ?? 'data/platform.sqlite')
const builtApp = join(checkout, 'dist')

mkdirSync(dirname(dataFile), { recursive: true })
if (!(await holdAlone(dataFile))) {
  console.error(`Another server works with ${dataFile}. Set DATA_FILE to start one with data of its own.`)
  process.exit(1)
}

const { app, close } = createPlatform({
  database: dataFile,
  seed: seedDemo,
  deliver: ({ address, code }) => console.log(`To ${address}: your verification code is ${code}`),
})
if (existsSync(builtApp)) app.route('/', webAppRoutes(builtApp))

const server = serve({ fetch: app.fetch, port, hostname: '127.0.0.1' }, () => {
  const address = process.env.APP_ADDRESS ?? `http://127.0.0.1:${port}/m/`
  console.log(`\n  ${address}\n\n${accountTable()}\n`)
})

server.on('error', (error: NodeJS.ErrnoException) => {
  const isBusy = error.code === 'EADDRINUSE'
  console.error(isBusy ? `Port ${port} is in use. Set PORT to start on another one.` : error)
  process.exit(1)
})

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => {
    server.close()
    close()
    process.exit()
  })
}
