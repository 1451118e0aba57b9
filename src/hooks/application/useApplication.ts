import { ref, shallowRef } from 'vue'
import { ApplicationApi } from '@/api/ApplicationApi'
import { quietly } from '@/api/client/requestFailure'
import type { ApplicationGroup } from '@/api/types/applications'
import type { Section } from '@/api/types/worksheets'
import { useLoader } from '../useLoader'
import { useOwnersStore } from '@/stores/owners'
import { useWorkbenchStore, type CurrentApplication } from '@/stores/workbench'

const everything = { page: 1, size: 10_000 }

/** An application with its sections, as the server has them. */
export function useApplication(appId: string) {
  const api = ApplicationApi.getInstance()
  const owners = useOwnersStore()

  const app = shallowRef<CurrentApplication>()
  const sections = shallowRef<Section[]>([])
  const groups = shallowRef<ApplicationGroup[]>([])
  const isStar = ref(false)
  let latestSections = 0

  const { failure, load } = useLoader(async () => {
    const finding = api.find(appId)
    const asking = owners.teamIds[appId]
      ? askOrganization()
      : finding.then(({ data }) => {
          owners.remember([data])
          return askOrganization()
        })
    const [{ data }, [starred, appGroups]] = await Promise.all([finding, asking, loadSections()])
    const isThis = ({ id }: { id: string }) => id === appId
    groups.value = appGroups?.data.records ?? []
    isStar.value = starred?.data.some(isThis) ?? false
    const group = groups.value.findLast(({ applications }) => applications.some(isThis))
    app.value = group ? { ...data, groupId: group.id } : data
    useWorkbenchStore().currentAppInfo = app.value
  })

  /** For the star and the group. It has to be known who owns the application; without an answer, this opens all the same. */
  const askOrganization = () =>
    Promise.all([quietly(api.getStarApplication()), quietly(api.getApplicationGroups(everything))])

  async function loadSections() {
    const mine = ++latestSections
    const { data } = await api.getSections(appId)
    if (mine === latestSections) sections.value = data.records
  }

  return { app, sections, groups, isStar, failure, load, loadSections }
}
