/*
 * Counts quick taps in a closure and, on the eighth, offers the configured servers; choosing one
 * clears the storage and the config store before the new address is set and its configuration
 * loaded.
 */
import { switchableServers } from '@/config/clientConfig'
import { loadRuntimeConfig, setSiteUrl } from '@/config/siteConfiguration'
import { t } from '@/locales'
import { showActionSheet, storage, toast } from '@/platform'
import { useConfigStore } from '@/stores/config'

/** Eight taps within five seconds let a tester move the app to another server. */
export function useServerSwitch() {
  let seconds: number[] = []

  return function tap() {
    const now = Math.floor(Date.now() / 1000)
    // Whole seconds are compared, so taps from 100 to 105 still count.
    const isEighth = seconds.length === 7 && now - seconds[0]! <= 5
    seconds = isEighth ? [] : [...seconds, now].slice(-7)
    if (isEighth) void chooseServer()
  }
}

async function chooseServer() {
  const servers = switchableServers()
  if (!servers.length) return
  const items = servers.map(({ name }) => ({ text: name }))
  const chosen = servers[await showActionSheet({ title: '选择开发环境', items })]
  // Without a match, nothing has been cleared yet.
  if (!chosen) return

  storage.clear()
  useConfigStore().$reset()
  setSiteUrl(chosen.address)
  await loadRuntimeConfig().catch(() => toast(t('e.auth.siteUrlError')))
}
