import { watchEffect } from 'vue'
import { canScan, rpxToPx, usePage } from '@/platform'
import { useTenantStore } from '@/stores/tenant'

const downArrow = '\ue676'

/** The title bar names the current organization, and offers only what can be done. */
export function useWorkbenchTitleBar(canAdd: () => boolean) {
  const { titleBar, onShow } = usePage()
  const tenant = useTenantStore()
  const button = (id: string) => titleBar.buttons.find((entry) => entry.id === id)!

  for (const entry of titleBar.buttons) entry.fontSize = rpxToPx(entry.id === 'TEAM' ? 38 : 42)
  watchEffect(() => (button('TEAM').text = `${tenant.tenantName ?? ''} ${downArrow}`))
  watchEffect(() => (button('ADD').hidden = !canAdd()))

  const offerScan = () => (button('SCAN').hidden = !canScan())
  offerScan()
  onShow(offerScan)
}
