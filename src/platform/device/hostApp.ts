import type { ThemeName } from './system'

/** What an app that hosts this one in its web view hands over at the start. */
export interface HostLaunch {
  hostName: string
  /** Such as "zh-HK". */
  language?: string
  theme?: ThemeName
  /** Who is signed in, in which organization, on which site, and the page to start with. */
  token?: unknown
  tenant?: unknown
  config?: unknown
  callback?: string
  /** How the phone's push service names this app. */
  pushClientId?: string
}

/** Keeps packages of applications on the phone. An answer with `code` 0 means success. */
export interface PackageService {
  installed(appId: string): Promise<{ code: number; versionInfo?: { code: number } }>
  install(appId: string, file: Blob): Promise<{ code: number }>
  close(appId: string): void
  /** Tells of what the package's own app sends. */
  onEvent(listener: (event: string, data?: unknown) => void): void
}

/** The object that a host app places in the page before it loads the app. */
interface HostBridge {
  launch: HostLaunch
  send(event: string, payload?: unknown): Promise<unknown>
  onEvent(listener: (event: string, data?: unknown) => void): void
  quit(): void
  packages?: PackageService
}

/** Read once, so nothing that is put into the page later can pass for a host app. */
const host = (globalThis as { hostApp?: HostBridge }).hostApp

/** Nothing in a browser. */
export function hostLaunch(): HostLaunch | undefined {
  return host?.launch
}

/** Nothing in a browser, nor in a host app that loads everything from the web. */
export function hostPackages(): PackageService | undefined {
  return host?.packages
}

/** Sends a native event to the host app and gives its answer. */
export function sendToHost(event: string, payload?: unknown): Promise<unknown> {
  return host ? host.send(event, payload) : Promise.reject(new Error('There is no host app'))
}

/** Tells of the host app's native events for as long as the app runs. */
export function onHostEvent(listener: (event: string, data?: unknown) => void) {
  host?.onEvent(listener)
}

/** Closes the app inside its host app. */
export function quitApp() {
  host?.quit()
}
