import { computed } from 'vue'
import { OrganizationApi } from '@/api/OrganizationApi'
import { usePagedList } from '../usePagedList'

/** The organizations that the user can enter, ten at a time. Those that they only help from outside are left out. */
export function UseOrganizationList() {
  const { items, total, loading, failure, reload, loadMore } = usePagedList((page) =>
    OrganizationApi.getInstance()
      .get({ page, size: 10 })
      .then(({ data }) => data),
  )

  return {
    tenants: computed(() => items.value.filter(({ memberType }) => memberType !== 'OUTSOURCING')),
    /** How many were loaded and how many there are, those left out included: the measure of whether more will come. */
    loadedSize: computed(() => items.value.length),
    totalSize: total,
    /** True until the first page is there. */
    loading: computed(() => loading.value && items.value.length === 0),
    failure,
    /** Loads the first page, also when the list was shown before. */
    initList: reload,
    onChangePage: loadMore,
  }
}
