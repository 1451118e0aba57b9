/*
 * Loads an application together with its sections, its star and its group, and shares the result
 * through the workbench store. One `load` sends the requests side by side where it can and fills
 * the refs once all of them have answered; the sections can also be loaded alone.
 */
import { ref, shallowRef } from 'vue'
import { ApplicationApi } from '@/api/ApplicationApi'
import { quietly } from '@/api/client/requestFailure'
import { wholeList } from '@/api/service'
import type { ApplicationGroup } from '@/api/types/applications'
import type { Section } from '@/api/types/worksheets'
import { useLoader } from '../useLoader'
import { dropApp } from '../workbench/listLoading'
import { useOwnersStore } from '@/stores/owners'
import { useWorkbenchStore, type CurrentApplication } from '@/stores/workbench'
import { createLatest } from '@/utils/latest'

/** An application with its sections, as the server has them. */
export function useApplication(appId: string) {
  const api = ApplicationApi.getInstance()
  const owners = useOwnersStore()

  const app = shallowRef<CurrentApplication>()
  const sections = shallowRef<Section[]>([])
  const groups = shallowRef<ApplicationGroup[]>([])
  const isStar = ref(false)
  const latestSections = createLatest()

  const { failure, load: ask } = useLoader(async () => {
    const finding = api.find(appId)
    // A known owner lets the star and groups be asked for at once. Otherwise they wait for the
    // application's reply, which names the owner.
    const asking = owners.teamIds[appId]
      ? askOrganization()
      : finding.then(({ data }) => {
          owners.remember([data])
          return askOrganization()
        })
    // A failure of the application or its sections fails the whole load; star and groups come
    // through `quietly` and may be undefined.
    const [{ data }, [starred, appGroups]] = await Promise.all([finding, asking, loadSections()])
    const isThis = ({ id }: { id: string }) => id === appId
    groups.value = appGroups?.data.records ?? []
    isStar.value = starred?.data.some(isThis) ?? false
    // If several groups hold the application, the last one wins. Without a group, `groupId` isn't
    // set here.
    const group = groups.value.findLast(({ applications }) => applications.some(isThis))
    app.value = group ? { ...data, groupId: group.id } : data
    useWorkbenchStore().currentAppInfo = app.value
  })

  async function load() {
    await ask()
    // Somebody has deleted it, or closed it to the user.
    if (failure.value?.status === 404) dropApp(appId)
  }

  /** Who owns the application has to be known by then. It opens also without its star and its group. */
  const askOrganization = () =>
    Promise.all([quietly(api.getStarApplication()), quietly(api.getApplicationGroups(wholeList))])

  async function loadSections() {
    // When `ask` yields no reply, the sections shown stay.
    const reply = await latestSections.ask(api.getSections(appId))
    if (reply) sections.value = reply.data.records
  }

  return { app, sections, groups, isStar, failure, load, loadSections }
}
