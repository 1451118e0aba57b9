import { computed } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { ApplicationApi } from '@/api/ApplicationApi'
import type { Application, ApplicationForm } from '@/api/types/applications'
import { homeAddress } from '@/config/addresses'
import { t } from '@/locales'
import { markPlace, switchTab, toast } from '@/platform'
import { useTenantStore } from '@/stores/tenant'
import { useWorkbenchStore, type AppListKind, type TabStrip } from '@/stores/workbench'
import { phrase } from '@/utils/phrase'
import { createOnce } from '../common/createOnce'
import { showDeletion } from '../common/showDeletion'
import { giveScreenToDrawer } from './drawerScreen'
import { allTab, recentlyTab } from './groupTabs'
import { changeList, dropApp, listFailures, loadList } from './listLoading'

/** The lists of the current organization, in the order in which they are loaded. */
const ownKinds: AppListKind[] = ['star', 'app', 'recently', 'group']
/** The applications from outside belong to the organization chosen just before. */
const outsideKinds: AppListKind[] = ['outsourcingGroup', 'outsourcingApp']

/** The Workbench's lists of applications. Every caller sees the same ones. */
export function UseAppList() {
  const workbench = useWorkbenchStore()
  const tenant = useTenantStore()
  const api = ApplicationApi.getInstance()

  /** Why a list is not known. Undefined for one that is, or that is being asked for. */
  const failureOf = (kind: AppListKind) => (workbench.known[kind] ? undefined : listFailures[kind])

  function onChangeTab(strip: TabStrip, key: string) {
    const isOther = key !== workbench.tabActName[strip]
    workbench.setTabActName(strip, key)
    if (key === recentlyTab.key) void loadList('recently')
    if (strip !== 'outsourcingGroup') return
    if (isOther) workbench.forgetApps('outsourcingApp')
    void loadList('outsourcingApp')
  }

  /** The app starts with the recently opened applications, if there are any. */
  function chooseFirstTabs() {
    workbench.setTabActName('group', workbench.applications.recently.length ? recentlyTab.key : allTab.key)
    workbench.setTabActName('outsourcingGroup', '')
  }

  /** Starts to load all lists, and counts the approvals that wait. The chosen tabs stay. */
  function onRefresh(showLoading: boolean) {
    workbench.openTeam(tenant.tenantId ?? '')
    for (const kind of ownKinds) void loadList(kind, showLoading)
    showOutsideApps(showLoading)
    void quietly(workbench.countWaiting())
  }

  /** The applications of the organizations that the user helps from outside, as far as these are known. */
  function showOutsideApps(showLoading = false) {
    for (const kind of outsideKinds) void loadList(kind, showLoading)
  }

  const createApp = createOnce<ApplicationForm, Application>({
    create: async (form, key) => (await api.create(form, key)).data,
    correct: async ({ id }, form) => (await api.update(id, form)).data,
  })

  /** `key` tells one opening of the drawer from the next. */
  async function onCreateApp(form: ApplicationForm, key: string) {
    const created = await quietly(createApp(key, form))
    // Also after a failure: perhaps only the answer was lost.
    void loadList('app', created !== undefined)
    if (!created) return undefined
    onChangeTab('group', allTab.key)
    finish(created.id, form)
    return created
  }

  async function onUpdateApp(id: string, changes: Partial<ApplicationForm>) {
    const reply = await quietly(api.update(id, changes))
    if (!reply) {
      // It may have been changed all the same.
      for (const kind of ownKinds) void loadList(kind)
      return undefined
    }
    replaceApp(id, reply.data)
    finish(id, changes)
    return reply
  }

  /** In every list that shows the application. */
  function replaceApp(id: string, successor: Application) {
    for (const kind of ['star', 'app', 'recently'] as const) {
      changeList(kind, (list) => list.map((app) => (app.id === id ? successor : app)))
    }
  }

  function finish(id: string, { groupId }: Partial<ApplicationForm>) {
    if (groupId) moveToGroup(id, groupId)
    toast(phrase(t('e.app.title'), t('common.updateSuccessful')), { icon: 'success' })
  }

  function moveToGroup(id: string, groupId: string) {
    changeList('group', (groups) =>
      groups.map((group) => {
        const others = group.applicationIds?.filter((other) => other !== id)
        return others ? { ...group, applicationIds: group.id === groupId ? [...others, id] : others } : group
      }),
    )
  }

  /** Moves an application to the recycle bin. */
  async function onDelApp(id: string) {
    const isHere = markPlace()
    if (!(await showDeletion(api.delete(id)))) return
    dropApp(id)
    setTimeout(() => isHere() && switchTab(homeAddress), 1000)
  }

  function onCreateAppDrawer(show: boolean) {
    giveScreenToDrawer(show)
    workbench.setCreateAppDrawer(show)
  }

  return {
    app: computed(() => workbench.applications),
    loading: computed(() => workbench.loading),
    failureOf,
    /** Why there is none of the organization's lists. */
    failure: computed(() => (ownKinds.every(failureOf) ? failureOf('app') : undefined)),
    tabActName: computed(() => workbench.tabActName),
    showCreateAppDrawer: computed(() => workbench.showCreateAppDrawer),
    initApps: loadList,
    onChangeTab,
    chooseFirstTabs,
    onRefresh,
    showOutsideApps,
    onCreateApp,
    onUpdateApp,
    onDelApp,
    onCreateAppDrawer,
  }
}
