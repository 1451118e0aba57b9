import { shallowReactive } from 'vue'
import { RequestFailure } from '@/api/client/requestFailure'
import { useTenantStore } from '@/stores/tenant'
import { useWorkbenchStore, type AppListKind, type AppLists } from '@/stores/workbench'
import { loadAppList } from './appLists'
import { allTab, recentlyTab } from './groupTabs'

/** The latest load of each list. What a newer one has overtaken is dropped. */
const latestLoads = new Map<AppListKind, symbol>()

/** Why a list didn't come, until it is asked for again. The user has been told. */
export const listFailures = shallowReactive<Partial<Record<AppListKind, RequestFailure>>>({})

/** Loads one list. Placeholders stand in for an unknown list, and with `showLoading` for one that is shown. */
export async function loadList(kind: AppListKind, showLoading = false) {
  const workbench = useWorkbenchStore()
  const tenant = useTenantStore()
  const load = Symbol(kind)
  const { tenantId } = tenant
  const askedAt = Date.now()
  const isCurrent = () => latestLoads.get(kind) === load && tenant.tenantId === tenantId

  latestLoads.set(kind, load)
  delete listFailures[kind]
  workbench.setLoading(kind, showLoading || !workbench.known[kind])
  try {
    const list = await loadAppList[kind]()
    if (!isCurrent()) return
    workbench.initApps(kind, list)
    if (kind === 'recently') updateRecentlyTab()
    if (kind === 'group') leaveMissingTab()
  } catch (error) {
    if (!(error instanceof RequestFailure)) throw error
    if (isCurrent()) listFailures[kind] = error
  } finally {
    setTimeout(() => isCurrent() && workbench.setLoading(kind, false), restOfPlaceholders(askedAt))
  }
}

/** In milliseconds. Placeholders that only flash by are worse than none. An answer that is there at once needs none. */
function restOfPlaceholders(askedAt: number) {
  const shown = Date.now() - askedAt
  return shown < 300 ? 0 : Math.max(0, 500 - shown)
}

/** Shows a change at once, and asks for the list anew: what is under way doesn't know of it. */
export function changeList<Kind extends AppListKind>(
  kind: Kind,
  change: (list: AppLists[Kind]) => AppLists[Kind],
) {
  const workbench = useWorkbenchStore()
  if (workbench.known[kind]) workbench.initApps(kind, change(workbench.applications[kind]))
  void loadList(kind)
}

/** An application that is gone leaves every list that still shows it. */
export function dropApp(id: string) {
  const { applications } = useWorkbenchStore()
  for (const kind of ['star', 'app', 'recently', 'outsourcingApp'] as const) {
    if (!applications[kind].some((app) => app.id === id)) continue
    changeList(kind, (list) => list.filter((app) => app.id !== id))
  }
  updateRecentlyTab()
}

/** Somebody may have deleted the group that was chosen. */
function leaveMissingTab() {
  const { applications, tabActName, setTabActName } = useWorkbenchStore()
  const isThere = applications.group.some(({ key }) => key === tabActName.group)
  if (!isThere) setTabActName('group', allTab.key)
}

/** The tab of the recently opened applications stands in front while there are any. */
function updateRecentlyTab() {
  const workbench = useWorkbenchStore()
  const { group, recently } = workbench.applications
  const others = group.filter(({ key }) => key !== recentlyTab.key)
  const isShown = others.length < group.length
  const chosen = workbench.tabActName.group
  if (recently.length && !isShown) {
    workbench.applications.group = [recentlyTab, ...others]
    // A group that the user has chosen meanwhile stays.
    if (chosen === allTab.key) workbench.setTabActName('group', recentlyTab.key)
  } else if (!recently.length && isShown) {
    workbench.applications.group = others
    if (chosen === recentlyTab.key) workbench.setTabActName('group', allTab.key)
  }
}
