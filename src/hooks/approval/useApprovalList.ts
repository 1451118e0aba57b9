/*
 * Keeps the state of the approval list and loads its pages and counts. The page loader reads tab,
 * state, words and filter afresh at each request, so whoever changes one stores it first and then
 * calls `reload`. The counts come from a request of their own and are renewed at the start, when a
 * task turns out to be settled, and whenever the caller asks.
 */
import { computed, ref, shallowRef } from 'vue'
import { ApprovalApi } from '@/api/ApprovalApi'
import { quietly } from '@/api/client/requestFailure'
import type { ApprovalStatistic, ApprovalTask } from '@/api/types/approvals'
import { ofTeam } from '../organization/ofTeam'
import { usePagedList } from '../usePagedList'
import { countFilters, emptyFilter, filterQuery, type ApprovalFilter } from './approvalFilter'
import { approvalTabs, startedTab, tabOfType } from './approvalTabs'
import { onTaskSettled } from './taskEvents'

/** The user's approval tasks: a tab of them, narrowed by state, words and a filter. Each change loads them anew. */
export function useApprovalList(type?: string) {
  const api = ApprovalApi.getInstance()
  const tab = ref(tabOfType(type))
  const statusChoice = ref(0)
  const search = ref('')
  const filter = shallowRef(emptyFilter)
  const counts = ref<ApprovalStatistic>({ waitingProcessed: 0, waitingSee: 0 })

  const statusList = computed(() => approvalTabs[tab.value]!.statusList)
  const { items, loadMore, reload, ...list } = usePagedList(async (page) => {
    // Later pages are built from the same refs, so a change without a reload would mix two queries
    // in one list.
    const query = {
      page,
      size: 10,
      status: statusList.value[statusChoice.value]!.statuses.join(','),
      sort: 'lastModifiedAt,DESC',
      search: search.value,
      teamId: '',
      applicantByFlag: tab.value === startedTab,
      ...filterQuery(filter.value),
    }
    return (await api.getProcessTodosList(query, ofTeam())).data
  })

  async function count() {
    // After a failure the previous counts stay.
    const answer = await quietly(api.queryApprovalListTotal(ofTeam()))
    if (answer) counts.value = answer.data
  }

  function chooseTab(index: number) {
    if (index === tab.value) return
    tab.value = index
    // Positions differ between tabs: the sixth choice of the started tab doesn't exist in the
    // to-do tab. Going back to 0 keeps the lookup valid, and `chooseStatus` does the reload.
    chooseStatus(0)
  }

  function chooseStatus(index: number) {
    statusChoice.value = index
    void reload()
  }

  function searchFor(words: string) {
    search.value = words
    void reload()
  }

  function applyFilter(choices: ApprovalFilter) {
    filter.value = choices
    void reload()
  }

  /** The server marks a copy as read when its record is seen. */
  function markAsRead({ id }: ApprovalTask) {
    // Changes the entry in place of a reload, which keeps the pages already loaded.
    items.value = items.value.map((task) => (task.id === id ? { ...task, status: 'READ' } : task))
    // Stops at 0, as the count may be older than the list.
    counts.value = { ...counts.value, waitingSee: Math.max(0, counts.value.waitingSee - 1) }
  }

  function renew() {
    void count()
    void reload()
  }
  renew()
  onTaskSettled(renew)

  return {
    ...list,
    tasks: items,
    tab,
    statusList,
    statusChoice,
    search,
    filter,
    filterCount: computed(() => countFilters(filter.value)),
    counts,
    chooseTab,
    chooseStatus,
    searchFor,
    applyFilter,
    markAsRead,
    loadMore,
    renew,
  }
}
