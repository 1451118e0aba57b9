/*
 * Gives the title bar its buttons, whose look functions read the tenant name and canAdd each time
 * they are called, not once at setup.
 */
import { openPage, rpxToPx, usePage } from '@/platform'
import { useTenantStore } from '@/stores/tenant'
import { scanOnWorkbench } from './scanOnWorkbench'

const downArrow = '\ue676'

/** The title bar names the current organization, and offers only what can be done. */
export function useWorkbenchTitleBar(menus: { teams: () => void; add: () => void; canAdd: () => boolean }) {
  const { titleButtons } = usePage<'/pages/workbench/home/index'>()
  const tenant = useTenantStore()

  const fontSize = rpxToPx(42)
  titleButtons({
    TEAM: {
      tap: menus.teams,
      // Without a tenant name only a space and the arrow remain, not the word "undefined".
      look: () => ({ fontSize: rpxToPx(38), text: `${tenant.tenantName ?? ''} ${downArrow}` }),
    },
    ADD: { tap: menus.add, look: () => ({ fontSize, hidden: !menus.canAdd() }) },
    SCAN: { tap: scanOnWorkbench, look: () => ({ fontSize }) },
    SEARCH: { tap: () => openPage('/pages/workbench/search/index'), look: () => ({ fontSize }) },
  })
}
