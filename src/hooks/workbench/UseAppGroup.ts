/*
 * Sends each change of a group to the server first and alters the shared list of tabs only once
 * that has succeeded. The functions that do so answer with a boolean, so a caller can tell whether
 * the change went through. The drawer and dialog state comes from the workbench store, which the
 * other functions write to.
 */
import { computed } from 'vue'
import { ApplicationApi } from '@/api/ApplicationApi'
import { quietly } from '@/api/client/requestFailure'
import type { ApplicationGroup } from '@/api/types/applications'
import { t } from '@/locales'
import { toast } from '@/platform'
import { useWorkbenchStore, type TabStrip } from '@/stores/workbench'
import { phrase } from '@/utils/phrase'
import { createOnce } from '../common/createOnce'
import { showDeletion } from '../common/showDeletion'
import { giveScreenToDrawer } from './drawerScreen'
import { allTab, toTab } from './groupTabs'
import { changeList, loadList } from './listLoading'

const api = () => ApplicationApi.getInstance()

const createGroup = createOnce<string, ApplicationGroup>({
  create: async (name, key) => (await api().createApplicationGroups({ name }, key)).data,
  // The name is replaced in the group as it was first created, so its id stays the same.
  async correct(group, name) {
    await api().updateApplicationGroups(group.id, { name })
    return { ...group, name }
  },
})

/**
 * The groups that users sort their organization's applications into. A request without an answer may have changed them all the
 * same: they are loaded anew.
 */
export function UseAppGroup() {
  const workbench = useWorkbenchStore()

  /** `key` tells one new group from the next. */
  async function onAddGroup(name: string, key: string): Promise<boolean> {
    const created = await quietly(createGroup(key, name))
    if (!created) {
      // Not awaited: the caller gets its false without waiting for the list.
      void loadList('group')
      return false
    }
    // The new group goes first. Filtering by id keeps it from standing there twice if the list
    // already holds it.
    changeList('group', (groups) => [toTab(created), ...groups.filter(({ id }) => id !== created.id)])
    toast(phrase(t('e.section.title'), t('common.createSuccessful')))
    return true
  }

  async function onUpdateGroup(id: string, form: { name: string }): Promise<boolean> {
    if (!(await quietly(api().updateApplicationGroups(id, form)))) {
      void loadList('group')
      return false
    }
    changeList('group', (groups) => groups.map((group) => (group.id === id ? { ...group, ...form } : group)))
    return true
  }

  async function onDelGroup(id: string): Promise<boolean> {
    // Without a confirmed deletion, both the list and the selected tab stay as they are.
    if (!(await showDeletion(api().deleteApplicationGroups(id)))) return false
    changeList('group', (groups) => groups.filter((group) => group.id !== id))
    // The deleted group may have been the selected tab, so the selection moves to the tab for all.
    workbench.setTabActName('group', allTab.key)
    return true
  }

  function onGroupDrawer(name: TabStrip, show: boolean) {
    giveScreenToDrawer(show)
    workbench.setShowDrawer(name, show)
  }

  // The two computed values follow the store; plain reads here would freeze what they were at
  // setup.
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
