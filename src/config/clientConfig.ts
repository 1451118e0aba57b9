import { storage } from '@/platform'
import { readChoices, readSettings, type ClientConfig } from './buildSettings'

export const clientConfig: Readonly<ClientConfig> = readSettings(import.meta.env)

/** "VITE_APP_MP" is no build setting: a host app leaves it in the device's storage. */
export function getClientConfig(key: keyof ClientConfig | 'VITE_APP_MP'): string {
  if (key === 'VITE_APP_MP') return storage.get(key)
  if (!(key in clientConfig)) console.error(`config key is invalid: ${key}`)
  return clientConfig[key]
}

/** The choices of the hidden server switch. Without any there is no switch. */
export const switchableServers = () => readChoices(clientConfig.VITE_SERVERS)
