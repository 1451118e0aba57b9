import { defineStore } from 'pinia'
import { ApplicationApi } from '@/api/ApplicationApi'
import { ApprovalApi } from '@/api/ApprovalApi'
import type { Application, ApplicationGroup } from '@/api/types/applications'
import type { Organization } from '@/api/types/organizations'
import { createLatest } from '@/utils/latest'
import { useOwnersStore } from './owners'

/** An entry of a tab strip. `key` is what chooses it; the entries that every organization has bring no name. */
export interface GroupTab {
  key: string
  id: string
}

/** What the Workbench lists, by kind. */
export interface AppLists {
  star: Application[]
  app: Application[]
  recently: Application[]
  group: (GroupTab & Partial<ApplicationGroup>)[]
  /** The organizations in which the user is an outside collaborator, and the applications of the chosen one. */
  outsourcingGroup: (GroupTab & Partial<Organization>)[]
  outsourcingApp: Application[]
}

export type AppListKind = keyof AppLists

/** An application as its own page completes it. */
export type CurrentApplication = Application & { isStar?: boolean; groupId?: string }

const perKind = <T>(create: () => T) => ({
  star: create(),
  app: create(),
  group: create(),
  recently: create(),
  outsourcingGroup: create(),
  outsourcingApp: create(),
})

/** The lists that are chosen from by tabs. */
export type TabStrip = 'group' | 'outsourcingGroup'

/** What belongs to one organization, before anything is loaded. */
const freshTeam = () => ({
  applications: perKind(() => []) as AppLists,
  /** The lists that the server has answered for. One that isn't known is not empty. */
  known: perKind(() => false),
  loading: perKind(() => true),
  tabActName: { group: 'app', outsourcingGroup: '' },
  /** Approval tasks that wait for the user. */
  waitingProcessed: 0,
  isCounted: false,
})

const waiting = createLatest()

export const useWorkbenchStore = defineStore('workbench', {
  state: () => ({
    groupDrawer: { show: false, name: 'group' as TabStrip },
    showGroupDialog: false,
    showCreateAppDrawer: false,
    /** The organization that the lists and the count belong to. */
    teamId: '',
    ...freshTeam(),
    currentAppInfo: null as CurrentApplication | null,
    /** Some entries are hidden until this date. */
    reviewDeadline: '2023-10-23',
    showDownloadTips: false,
  }),
  actions: {
    async getAppInfo(applicationId: string | undefined) {
      if (!applicationId) return undefined
      const { data } = await ApplicationApi.getInstance().find(applicationId)
      this.currentAppInfo = data
      useOwnersStore().remember([data])
      return data
    },
    /** Another organization starts with empty lists. */
    openTeam(teamId: string) {
      if (teamId === this.teamId) return
      waiting.outdate()
      Object.assign(this, freshTeam(), { teamId })
    },
    initApps<Kind extends AppListKind>(kind: Kind, list: AppLists[Kind]) {
      this.applications[kind] = list
      this.known[kind] = true
      useOwnersStore().remember(list.filter((entry) => 'teamId' in entry))
    },
    forgetApps(kind: AppListKind) {
      this.applications[kind] = []
      this.known[kind] = false
    },
    setLoading(kind: AppListKind, loading: boolean) {
      this.loading[kind] = loading
    },
    setTabActName(strip: TabStrip, key: string) {
      this.tabActName[strip] = key
    },
    setWaitingProcessed(count: number) {
      this.waitingProcessed = count
      this.isCounted = true
    },
    async countWaiting() {
      const reply = await waiting.ask(ApprovalApi.getInstance().queryApprovalListTotal())
      if (reply) this.setWaitingProcessed(reply.data.waitingProcessed)
    },
    setCreateAppDrawer(open: boolean) {
      this.showCreateAppDrawer = open
    },
    setShowDialog(open: boolean) {
      this.showGroupDialog = open
    },
    setShowDrawer(name: TabStrip, show: boolean) {
      this.groupDrawer = { name, show }
    },
    /** A name as the narrow tabs show it. */
    setSubName(name: string): string {
      const characters = Array.from(name)
      return characters.length > 4 ? `${characters.slice(0, 4).join('')}...` : name
    },
  },
})
