import { defineStore } from 'pinia'
import { quietly } from '@/api/client/requestFailure'
import { OrganizationApi } from '@/api/OrganizationApi'
import { wholeList } from '@/api/service'
import type { Organization } from '@/api/types/organizations'
import { markPlace, redirectTo, storage, tabBar, windowStorage } from '@/platform'
import { createLatest } from '@/utils/latest'
import { useMessageStore } from './message'
import { useWorkbenchStore } from './workbench'

const teams = createLatest()

export const useTenantStore = defineStore('tenant', {
  state: () => ({
    tenantId: null as string | null,
    tenantName: null as string | null,
    /** The current organization; empty until one is known. */
    tenantInfo: {} as Partial<Organization>,
    /** All of the user's organizations. */
    tenants: [] as Organization[],
    unReadCount: 0,
    unReadInfo: {} as Record<string, unknown>,
  }),
  getters: {
    /** Only members do: who helps from outside has no tab for them. */
    getsMessages: ({ tenants }) => tenants.some(({ memberType }) => memberType === 'PERMANENT'),
  },
  actions: {
    setTenantInfo(organization: Pick<Organization, 'id' | 'name'> & Partial<Organization>) {
      if (organization.id !== this.tenantId) this.leaveFormer(organization.id)
      this.tenantInfo = organization
      this.tenantName = organization.name
      this.tenantId = organization.id
      storage.set('tenantId', organization.id)
      windowStorage.set('tenantId', organization.id)
    },

    /** What was asked for in the former organization, or known of it, says nothing about the next one. */
    leaveFormer(nextId: string) {
      teams.outdate()
      useMessageStore().forgetUnread()
      useWorkbenchStore().openTeam(nextId)
    },

    /**
     * After a reload this window stays in its organization, whichever one another window has entered meanwhile. True when it
     * had to come back: what the device remembered was the other one's.
     */
    resume(): boolean {
      const own = this.tenants.find(({ id }) => id === windowStorage.get('tenantId'))
      const isBack = own !== undefined && own.id !== this.tenantId
      if (isBack) this.setTenantInfo(own)
      if (this.tenants.length) this.showMessageTab()
      return isBack
    },

    showMessageTab() {
      tabBar.setItemVisible(0, this.getsMessages)
    },

    /** The user belongs to no organization any more, or to none yet. */
    leaveAll() {
      this.$patch({ tenantId: null, tenantName: null, tenantInfo: {}, tenants: [] })
      storage.remove('tenantId')
      windowStorage.set('tenantId', '')
      this.showMessageTab()
    },

    initSwitch(payload: { organizationId: string }) {
      return OrganizationApi.getInstance().switch(payload)
    },

    /** Loads the user's organizations and settles which one is current. False when there are none. */
    async initDefaultTenant() {
      this.tenantId ||= storage.get('tenantId')
      const isHere = markPlace()
      const reply = await teams.ask(OrganizationApi.getInstance().get(wholeList))
      if (!reply) return false
      const { data } = reply
      this.tenants = data.records
      if (!this.tenants.length) {
        this.leaveAll()
        if (isHere()) redirectTo('/pages/organization/list/index')
        return false
      }
      if (this.tenantId) this.chooseTenant(this.tenantId)
      return this.tenants
    },

    /** Keeps to an organization that the user is a full member of; memberships from outside come second. */
    chooseTenant(storedId: string) {
      const stored = this.tenants.find(({ id }) => id === storedId)
      const permanent = this.tenants.find(({ memberType }) => memberType === 'PERMANENT')
      this.showMessageTab()

      const isMember = stored && stored.memberType !== 'OUTSOURCING'
      const next = isMember ? stored : (permanent ?? stored ?? this.tenants[0]!)
      this.setTenantInfo(next)
      void quietly(this.initSwitch({ organizationId: next.id }))
    },
  },
})
