import { computed, ref } from 'vue'
import { DepartmentApi } from '@/api/DepartmentApi'
import type { Department } from '@/api/types/organizations'
import { useLoader } from '@/hooks/useLoader'
import { listDepartments, pathTo, type FoundDepartment } from './departmentTree'
import { isCalled } from '../selection'

/** The organization's departments, of which one level is shown: at first those below the organization itself. */
export function useDepartments() {
  const { data: root, failure, load } = useLoader(findRoot)
  const shownId = ref('')
  const search = ref('')

  const path = computed(() => {
    if (!root.value) return []
    const way = pathTo(shownId.value, root.value)
    return way.length ? way : [root.value]
  })

  /** The departments of the level; with a search, all of that name, wherever they are. */
  const listed = computed<FoundDepartment[]>(() => {
    if (search.value.trim() && root.value)
      return listDepartments(root.value).filter(({ department }) => isCalled(department, search.value))
    return path.value.at(-1)?.children.map((department) => ({ department, above: [] })) ?? []
  })

  function open({ id }: Department) {
    shownId.value = id
    search.value = ''
  }

  return { root, path, listed, search, open, failure, load }
}

async function findRoot(): Promise<Department | null> {
  const { data } = await DepartmentApi.getInstance().getTree()
  return data[0] ?? null
}
