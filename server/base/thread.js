import { parentPort, workerData } from 'node:worker_threads'
import { tsImport } from 'tsx/esm/api'

// Threads don't take over how their starter reads TypeScript, so this file is plain JavaScript.
const { [workerData.name]: work } = await tsImport(workerData.module, import.meta.url)

parentPort.on('message', async (input) => {
  try {
    parentPort.postMessage({ result: await work(...input) })
  } catch (error) {
    parentPort.postMessage({ error })
  }
})
parentPort.postMessage('ready')
