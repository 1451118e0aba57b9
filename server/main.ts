/*
 * Starts the server on this machine: opens the data file, adds the web app if it has been built,
 * and prints the address and the demo accounts. The data file is held before the platform opens it
 * and closed again on SIGINT or SIGTERM.
 */
import { existsSync } from 'node:fs'
import { serve } from '@hono/node-server'
import { createPlatform } from './app.ts'
import { makeFile } from './base/dataFile.ts'
import { holdAlone } from './base/holdAlone.ts'
import { accountTable } from './demo/accountTable.ts'
import { seedDemo } from './demo/seed.ts'
import { appName, builtApp, dataFile, endWith, readPort } from './settings.ts'
import { webAppRoutes } from './site/webApp.ts'

const port = readPort()
const { app, close } = await openPlatform()
// Added last, so the platform's own routes are matched first.
if (existsSync(builtApp)) app.route('/', webAppRoutes(builtApp))

/**
 * Listens on the loopback address. APP_ADDRESS changes just what is printed.
 */
const server = serve({ fetch: app.fetch, port, hostname: '127.0.0.1' }, () => {
  const address = process.env.APP_ADDRESS ?? `http://127.0.0.1:${port}/m/`
  console.log(`\n  ${address}\n\n${accountTable()}\n`)
})

// A port in use is reported by this event and not thrown by serve.
server.on('error', (error: NodeJS.ErrnoException) => {
  const isBusy = error.code === 'EADDRINUSE'
  console.error(isBusy ? `Port ${port} is in use. Set PORT to start on another one.` : error)
  process.exit(1)
})

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => {
    server.close()
    // A failure to close is printed, and the process ends all the same.
    try {
      close()
    } catch (error) {
      console.error((error as Error).message)
    }
    process.exit()
  })
}

async function openPlatform() {
  try {
    const database = makeFile(dataFile)
    if (!(await holdAlone(database)))
      endWith(`Another server works with ${dataFile}. Set DATA_FILE to start one with data of its own.`)
    return createPlatform({
      database,
      name: appName,
      seed: seedDemo,
      deliver: ({ address, code }) => console.log(`To ${address}: your verification code is ${code}`),
    })
  } catch (error) {
    return endWith(`The data file ${dataFile} can't be opened: ${(error as Error).message}`)
  }
}
