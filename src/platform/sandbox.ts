import type { ProgramRunner } from '@/core/formulas'

/** In milliseconds. A default value that takes longer is of no use to anybody. */
const timeLimit = 2000

/** Runs in the worker, where there is neither a page nor a storage. */
const workerSource = `
onmessage = async ({ data: { code, values } }) => {
  try {
    postMessage({ value: await new Function('$fields', code)(values) })
  } catch (error) {
    postMessage({ error: String(error) })
  }
}`

/** Runs in the frame. Each program gets a worker of its own, so that an endless one can be stopped. */
const frameSource = `
const workerUrl = URL.createObjectURL(new Blob([${JSON.stringify(workerSource)}], { type: 'text/javascript' }))
onmessage = ({ data: program, ports: [port] }) => {
  const worker = new Worker(workerUrl)
  const finish = (outcome) => {
    clearTimeout(timer)
    worker.terminate()
    port.postMessage(outcome)
  }
  const timer = setTimeout(finish, ${timeLimit}, { error: 'The program took too long' })
  worker.onmessage = ({ data }) => finish(data)
  worker.onerror = ({ message }) => finish({ error: message })
  worker.postMessage(program)
}`

/** Nothing may be loaded or contacted from here. Workers made from a blob are bound by the same policy. */
const policy = `default-src 'none'; script-src 'unsafe-inline' 'unsafe-eval'; worker-src blob:`

let frame: Promise<Window> | undefined

/**
 * Runs programs that the designers of worksheets wrote. The frame has an origin of its own, so neither the app nor
 * its storage nor its cookies exist for them, and its policy closes the network.
 */
export const runProgram: ProgramRunner = async (code, values) => {
  frame ??= openFrame()
  const target = await frame
  const { port1, port2 } = new MessageChannel()
  const outcome = await new Promise<{ value?: unknown; error?: string }>((resolve) => {
    port1.onmessage = ({ data }) => resolve(data)
    target.postMessage({ code, values }, '*', [port2])
  })
  port1.close()
  if (outcome.error !== undefined) {
    console.warn('A program of a default value failed.', outcome.error)
    throw new Error(outcome.error)
  }
  return outcome.value
}

function openFrame() {
  const element = document.createElement('iframe')
  element.hidden = true
  element.setAttribute('sandbox', 'allow-scripts')
  element.srcdoc = `<meta http-equiv="Content-Security-Policy" content="${policy}"><script>${frameSource}</script>`
  return new Promise<Window>((resolve) => {
    element.onload = () => resolve(element.contentWindow!)
    document.body.append(element)
  })
}
