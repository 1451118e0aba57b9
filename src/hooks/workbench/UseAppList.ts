import { computed } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { ApplicationApi } from '@/api/ApplicationApi'
import { ApprovalApi } from '@/api/ApprovalApi'
import type { Application, ApplicationForm } from '@/api/types/applications'
import { homeAddress } from '@/config/addresses'
import { t } from '@/locales'
import { markPlace, switchTab, toast } from '@/platform'
import { useTenantStore } from '@/stores/tenant'
import { useWorkbenchStore, type AppListKind, type TabStrip } from '@/stores/workbench'
import { createLatest } from '@/utils/latest'
import { phrase } from '@/utils/phrase'
import { createOnce } from '../common/createOnce'
import { loadAppList } from './appLists'
import { giveScreenToDrawer } from './drawerScreen'
import { allTab, recentlyTab } from './groupTabs'

/** Each in the order of their loads. */
const ownKinds: AppListKind[] = ['star', 'app', 'recently', 'group']
/** The applications from outside belong to the organization chosen just before. */
const outsideKinds: AppListKind[] = ['outsourcingGroup', 'outsourcingApp']

/** The latest load of each list. What a newer one has overtaken is dropped. */
const waiting = createLatest()
const latestLoads = new Map<AppListKind, symbol>()

/** The Workbench's lists of applications. Every caller sees the same ones. */
export function UseAppList() {
  const workbench = useWorkbenchStore()
  const tenant = useTenantStore()
  const api = ApplicationApi.getInstance()

  /** Loads one list. Placeholders stand in for an unknown list, and with `showLoading` for one that is shown. */
  async function initApps(kind: AppListKind, showLoading = false) {
    const load = Symbol(kind)
    const { tenantId } = tenant
    const isCurrent = () => latestLoads.get(kind) === load && tenant.tenantId === tenantId

    latestLoads.set(kind, load)
    if (workbench.applications[kind].length) workbench.setLoading(kind, showLoading)
    try {
      const list = await loadAppList[kind]()
      if (!isCurrent()) return
      workbench.initApps(kind, list)
      if (kind === 'recently') updateRecentlyTab()
    } finally {
      // Placeholders that only flash by are worse than none.
      setTimeout(() => isCurrent() && workbench.setLoading(kind, false), 500)
    }
  }

  /** The tab of the recently opened applications stands in front while there are any. */
  function updateRecentlyTab() {
    const { group, recently } = workbench.applications
    const others = group.filter(({ key }) => key !== recentlyTab.key)
    const isShown = others.length < group.length
    if (recently.length && !isShown) {
      workbench.initApps('group', [recentlyTab, ...others])
      workbench.setTabActName('group', recentlyTab.key)
    } else if (!recently.length && isShown) {
      workbench.initApps('group', others)
      if (workbench.tabActName.group === recentlyTab.key) workbench.setTabActName('group', allTab.key)
    }
  }

  function onChangeTab(strip: TabStrip, key: string) {
    workbench.setTabActName(strip, key)
    if (key === recentlyTab.key) void quietly(initApps('recently'))
    if (strip === 'outsourcingGroup') void quietly(initApps('outsourcingApp'))
  }

  /** Starts to load all lists, and counts the approvals that wait. */
  async function onRefresh(showLoading = true) {
    workbench.openTeam(tenant.tenantId ?? '')
    workbench.setTabActName('group', workbench.applications.recently.length ? recentlyTab.key : allTab.key)
    for (const kind of ownKinds) void quietly(initApps(kind, showLoading))
    showOutsideApps(showLoading)

    const reply = await waiting.ask(ApprovalApi.getInstance().queryApprovalListTotal())
    if (reply) workbench.setWaitingProcessed(reply.data.waitingProcessed)
  }

  /** Those of the organizations that the user helps from outside, as far as these are known. */
  function showOutsideApps(showLoading = false) {
    for (const kind of outsideKinds) void quietly(initApps(kind, showLoading))
  }

  const createApp = createOnce<ApplicationForm, Application>({
    create: async (form, key) => (await api.create(form, key)).data,
    correct: async ({ id }, form) => (await api.update(id, form)).data,
  })

  /** `key` tells one opening of the drawer from the next. */
  async function onCreateApp(form: ApplicationForm, key: string) {
    const created = await quietly(createApp(key, form))
    if (!created) return undefined
    void quietly(initApps('app', true))
    onChangeTab('group', allTab.key)
    finish(created.id, form)
    return created
  }

  async function onUpdateApp(id: string, form: ApplicationForm) {
    const reply = await quietly(api.update(id, form))
    if (!reply) return undefined
    replaceApp(id, reply.data)
    finish(id, form)
    return reply
  }

  /** In every list that shows the application. Without a successor it goes. */
  function replaceApp(id: string, successor?: Application) {
    for (const kind of ['star', 'app', 'recently'] as const) {
      const list = workbench.applications[kind]
      workbench.initApps(
        kind,
        list.flatMap((app) => (app.id === id ? (successor ?? []) : app)),
      )
    }
  }

  function finish(id: string, { groupId }: ApplicationForm) {
    if (groupId) moveToGroup(id, groupId)
    toast(phrase(t('e.app.title'), t('common.updateSuccessful')), { icon: 'success' })
    onCreateAppDrawer(false)
  }

  /** The group's tab shows the application without asking the server again. */
  function moveToGroup(id: string, groupId: string) {
    const groups = workbench.applications.group.map((group) => {
      const others = group.applicationIds?.filter((other) => other !== id)
      return others ? { ...group, applicationIds: group.id === groupId ? [...others, id] : others } : group
    })
    workbench.initApps('group', groups)
  }

  /** Moves an application to the recycle bin. */
  async function onDelApp(id: string) {
    const isHere = markPlace()
    if (!(await quietly(api.delete(id)))) return
    toast(t('common.deleteSuccessful'), { icon: 'success' })
    replaceApp(id)
    updateRecentlyTab()
    setTimeout(() => isHere() && switchTab(homeAddress), 1000)
    onCreateAppDrawer(false)
  }

  function onCreateAppDrawer(show: boolean) {
    giveScreenToDrawer(show)
    workbench.setCreateAppDrawer(show)
  }

  return {
    app: computed(() => workbench.applications),
    loading: computed(() => workbench.loading),
    tabActName: computed(() => workbench.tabActName),
    showCreateAppDrawer: computed(() => workbench.showCreateAppDrawer),
    waitingProcessed: computed(() => workbench.waitingProcessed),
    initApps,
    onChangeTab,
    onRefresh,
    showOutsideApps,
    onCreateApp,
    onUpdateApp,
    onDelApp,
    onCreateAppDrawer,
  }
}
