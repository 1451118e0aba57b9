import { computed } from 'vue'
import { ApplicationApi } from '@/api/ApplicationApi'
import { quietly } from '@/api/client/requestFailure'
import { t } from '@/locales'
import { toast } from '@/platform'
import { useWorkbenchStore, type TabStrip } from '@/stores/workbench'
import { phrase } from '@/utils/phrase'
import { UseAppList } from './UseAppList'
import { giveScreenToDrawer } from './drawerScreen'
import { allTab, toTab } from './groupTabs'

/** The groups that users sort their organization's applications into. A failed request leaves them as they were. */
export function UseAppGroup() {
  const workbench = useWorkbenchStore()
  const api = ApplicationApi.getInstance()

  /** The new group stands in front until the groups are loaded again. */
  async function onAddGroup(name: string) {
    const { data } = await api.createApplicationGroups({ name })
    workbench.initApps('group', [toTab(data), ...workbench.applications.group])
    void quietly(UseAppList().initApps('group'))
    toast(phrase(t('e.section.title'), t('common.createSuccessful')))
  }

  async function onUpdateGroup(id: string, form: { name: string }) {
    workbench.setLoading('group', true)
    try {
      await api.updateApplicationGroups(id, form)
      const groups = workbench.applications.group.map((group) =>
        group.id === id ? { ...group, ...form } : group,
      )
      workbench.initApps('group', groups)
    } finally {
      workbench.setLoading('group', false)
    }
  }

  async function onDelGroup(id: string) {
    await api.deleteApplicationGroups(id)
    workbench.initApps(
      'group',
      workbench.applications.group.filter((group) => group.id !== id),
    )
    workbench.setTabActName('group', allTab.key)
  }

  function onGroupDrawer(name: TabStrip, show: boolean) {
    giveScreenToDrawer(show)
    workbench.setShowDrawer(name, show)
  }

  return {
    groupDrawer: computed(() => workbench.groupDrawer),
    showGroupDialog: computed(() => workbench.showGroupDialog),
    onAddGroup,
    onUpdateGroup,
    onDelGroup,
    onGroupDrawer,
    onGroupDialog: workbench.setShowDialog,
  }
}
