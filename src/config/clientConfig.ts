import { storage } from '@/platform'
import { defaults } from './defaults'

export type ClientConfig = typeof defaults

export const clientConfig: Readonly<ClientConfig> = { ...defaults, ...import.meta.env }

/** "VITE_APP_MP" is no build setting: a host app leaves it in the device's storage. */
export function getClientConfig(key: keyof ClientConfig | 'VITE_APP_MP'): string {
  if (key === 'VITE_APP_MP') return storage.get(key)
  if (!(key in clientConfig)) console.error(`config key is invalid: ${key}`)
  return clientConfig[key]
}

/** The choices of the hidden server switch. Without any there is no switch. */
export function switchableServers(): { name: string; address: string }[] {
  return [...clientConfig.VITE_SERVERS.matchAll(/([^,=]+)=(https?:[^,]+)/g)].map(([, name, address]) => ({
    name: name!.trim(),
    address: address!.trim(),
  }))
}
