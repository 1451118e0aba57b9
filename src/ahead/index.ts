import { askForData } from './data'
import { askForScript, type Start } from './script'

/**
 * Stands in the page itself and runs before the app is there. It asks at once for what the app would only find out to need
 * when it runs: each step costs a phone half a second. A wrong guess costs its bytes and nothing else.
 */
export default function askAhead(start: Start) {
  try {
    askForScript(start)
    askForData()
  } catch {
    // The browser may keep the app from its storage. It then finds out by itself what it needs.
  }
}
