import { existsSync } from 'node:fs'
import { copyData } from '../server/base/dataFile.ts'
import { askHolder } from '../server/base/holdAlone.ts'
import { dataFile } from '../server/settings.ts'

/** Copies the server's data beside it, also while the server runs. */
const copy = `${dataFile}.${new Date().toISOString().replaceAll(':', '-')}`

if (!existsSync(dataFile)) fail(`There is no data file ${dataFile}.`)
// Only the server itself knows when its file is whole.
const failure = await askHolder(dataFile, copy)
if (failure) fail(failure)
if (failure === undefined) copyData(dataFile, copy)
console.log(`The data was copied to ${copy}`)

function fail(reason: string): never {
  console.error(reason)
  process.exit(1)
}
