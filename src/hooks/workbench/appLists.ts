import { ApplicationApi } from '@/api/ApplicationApi'
import { workbenchPages } from '@/api/firstQuestions'
import { useTenantStore } from '@/stores/tenant'
import { useWorkbenchStore, type AppListKind, type AppLists } from '@/stores/workbench'
import { ofTeam } from '../organization/ofTeam'
import { allTab, recentlyTab, toTab } from './groupTabs'

const api = () => ApplicationApi.getInstance()

/** Where each list of the Workbench comes from. */
export const loadAppList: { [Kind in AppListKind]: () => Promise<AppLists[Kind]> } = {
  star: async () => (await api().getStarApplication(ofTeam())).data,

  app: async () => (await api().get(workbenchPages.app, ofTeam())).data.records,

  recently: async () => (await api().getRecentlyAccessedApp(workbenchPages.recently, ofTeam())).data,

  async group() {
    const { applications } = useWorkbenchStore()
    if (!applications.group.length) applications.group = [allTab]
    const { data } = await api().getApplicationGroups(workbenchPages.group, ofTeam())
    const groups = data.records.filter(({ type }) => type === 'USER').map(toTab)
    return applications.recently.length ? [recentlyTab, allTab, ...groups] : [allTab, ...groups]
  },

  /** One of the organizations is chosen at once: its applications are asked for in the same breath. */
  async outsourcingGroup() {
    const teams = useTenantStore().tenants.filter(({ memberType }) => memberType === 'OUTSOURCING')
    const { tabActName, setTabActName } = useWorkbenchStore()
    const isChosen = teams.some(({ id }) => id === tabActName.outsourcingGroup)
    if (!isChosen) setTabActName('outsourcingGroup', teams[0]?.id ?? '')
    return teams.map(toTab)
  },

  /** The device may remember an organization that the user no longer helps. That needs no message: its card goes, or says so. */
  async outsourcingApp() {
    const teamId = useWorkbenchStore().tabActName.outsourcingGroup
    if (!teamId) return []
    return (await api().get({ ...workbenchPages.app, teamId }, { ownWords: [403] })).data.records
  },
}
