import { ref } from 'vue'
import { canScan, openPage, rpxToPx, usePage } from '@/platform'
import { useTenantStore } from '@/stores/tenant'

const downArrow = '\ue676'

/** The title bar names the current organization, and offers only what can be done. */
export function useWorkbenchTitleBar(menus: { teams: () => void; add: () => void; canAdd: () => boolean }) {
  const { titleButtons, onShow } = usePage<'/pages/workbench/home/index'>()
  const tenant = useTenantStore()

  /** A camera may have been allowed or forbidden meanwhile. */
  const offersScan = ref(canScan())
  onShow(() => (offersScan.value = canScan()))

  const fontSize = rpxToPx(42)
  titleButtons({
    TEAM: {
      tap: menus.teams,
      look: () => ({ fontSize: rpxToPx(38), text: `${tenant.tenantName ?? ''} ${downArrow}` }),
    },
    ADD: { tap: menus.add, look: () => ({ fontSize, hidden: !menus.canAdd() }) },
    SCAN: { tap: () => {}, look: () => ({ fontSize, hidden: !offersScan.value }) },
    SEARCH: { tap: () => openPage('/pages/workbench/search/index'), look: () => ({ fontSize }) },
  })
}
