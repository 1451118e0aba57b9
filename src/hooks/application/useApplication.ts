import { ref, shallowRef } from 'vue'
import { ApplicationApi } from '@/api/ApplicationApi'
import type { ApplicationGroup } from '@/api/types/applications'
import type { Section } from '@/api/types/worksheets'
import { useWorkbenchStore, type CurrentApplication } from '@/stores/workbench'

const everything = { page: 1, size: 10_000 }

/** An application with its sections, as the server has them. */
export function useApplication(appId: string) {
  const api = ApplicationApi.getInstance()

  const app = shallowRef<CurrentApplication>()
  const sections = shallowRef<Section[]>([])
  const groups = shallowRef<ApplicationGroup[]>([])
  const isStar = ref(false)
  const failed = ref(false)
  let latestSections = 0

  async function load() {
    failed.value = false
    try {
      const [{ data }, starred, appGroups] = await Promise.all([
        api.find(appId),
        listOrNothing(api.getStarApplication().then((reply) => reply.data)),
        listOrNothing(api.getApplicationGroups(everything).then((reply) => reply.data.records)),
        loadSections(),
      ])
      const group = appGroups.findLast(({ applications }) => applications.some(({ id }) => id === appId))
      groups.value = appGroups
      isStar.value = starred.some(({ id }) => id === appId)
      app.value = group ? { ...data, groupId: group.id } : data
      useWorkbenchStore().currentAppInfo = app.value
    } catch {
      failed.value = true
    }
  }

  async function loadSections() {
    const mine = ++latestSections
    const { data } = await api.getSections(appId)
    if (mine === latestSections) sections.value = data.records
  }

  return { app, sections, groups, isStar, failed, load, loadSections }
}

/** The application opens without its star and its group. */
const listOrNothing = <T>(list: Promise<T[]>): Promise<T[]> => list.catch(() => [])
