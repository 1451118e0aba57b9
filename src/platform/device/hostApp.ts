/** What an app that hosts this one in its web view hands over at the start. */
export interface HostLaunch {
  hostName: string
  token?: string
  tenant?: Record<string, unknown>
  theme?: 'light' | 'dark'
  callback?: string
  /** How the phone's push service names this app. */
  pushClientId?: string
  config?: Record<string, unknown>
}

/** The object that a host app places in the page before it loads the app. */
interface HostBridge {
  launch: HostLaunch
  send(event: string, payload?: unknown): Promise<unknown>
  quit(): void
}

function bridge(): HostBridge | undefined {
  return (globalThis as { hostApp?: HostBridge }).hostApp
}

/** Nothing in a browser. */
export function hostLaunch(): HostLaunch | undefined {
  return bridge()?.launch
}

/** Sends a native event to the host app and gives its answer. */
export function sendToHost(event: string, payload?: unknown): Promise<unknown> {
  const host = bridge()
  return host ? host.send(event, payload) : Promise.reject(new Error('There is no host app'))
}

/** Closes the app inside its host app. */
export function quitApp() {
  bridge()?.quit()
}
