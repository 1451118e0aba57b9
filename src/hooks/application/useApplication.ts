import { ref, shallowRef } from 'vue'
import { ApplicationApi } from '@/api/ApplicationApi'
import { quietly } from '@/api/client/requestFailure'
import type { ApplicationGroup } from '@/api/types/applications'
import type { Section } from '@/api/types/worksheets'
import { useLoader } from '../useLoader'
import { useWorkbenchStore, type CurrentApplication } from '@/stores/workbench'

const everything = { page: 1, size: 10_000 }

/** An application with its sections, as the server has them. */
export function useApplication(appId: string) {
  const api = ApplicationApi.getInstance()

  const app = shallowRef<CurrentApplication>()
  const sections = shallowRef<Section[]>([])
  const groups = shallowRef<ApplicationGroup[]>([])
  const isStar = ref(false)
  let latestSections = 0

  const { failure, load } = useLoader(async () => {
    // The application opens without its star and its group.
    const [{ data }, starred, appGroups] = await Promise.all([
      api.find(appId),
      quietly(api.getStarApplication()),
      quietly(api.getApplicationGroups(everything)),
      loadSections(),
    ])
    const isThis = ({ id }: { id: string }) => id === appId
    groups.value = appGroups?.data.records ?? []
    isStar.value = starred?.data.some(isThis) ?? false
    const group = groups.value.findLast(({ applications }) => applications.some(isThis))
    app.value = group ? { ...data, groupId: group.id } : data
    useWorkbenchStore().currentAppInfo = app.value
  })

  async function loadSections() {
    const mine = ++latestSections
    const { data } = await api.getSections(appId)
    if (mine === latestSections) sections.value = data.records
  }

  return { app, sections, groups, isStar, failure, load, loadSections }
}
