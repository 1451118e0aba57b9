import type { ProgramRunner } from '@/core/formulas'

/** In milliseconds. The frame stops its programs earlier; without an answer by then, it never came up. */
const longestWait = 10_000

interface Outcome {
  /** As JSON. */
  result?: string
  error?: string
}

let frame: Promise<Window> | undefined

/**
 * Runs programs that the designers of worksheets wrote. The frame has an origin of its own, so neither the app nor
 * its storage nor its cookies exist for them, and its policy closes the network. It is a page by itself: one that is
 * written here would be bound by the app's policy, which lets no such programs run.
 */
export const runProgram: ProgramRunner = async (code, values) => {
  frame ??= openFrame()
  const target = await frame
  const { port1, port2 } = new MessageChannel()
  const { result, error } = await new Promise<Outcome>((resolve) => {
    port1.onmessage = ({ data }) => resolve(data)
    target.postMessage({ code, values }, '*', [port2])
    setTimeout(resolve, longestWait, { error: 'The frame for programs gives no answer' })
  })
  port1.close()
  if (error !== undefined) {
    console.warn('A program of a default value failed.', error)
    throw new Error(error)
  }
  return result === undefined ? undefined : JSON.parse(result)
}

function openFrame() {
  const element = document.createElement('iframe')
  element.hidden = true
  element.setAttribute('sandbox', 'allow-scripts')
  element.src = `${import.meta.env.BASE_URL}static/program.html`
  return new Promise<Window>((resolve) => {
    element.onload = () => resolve(element.contentWindow!)
    document.body.append(element)
  })
}
