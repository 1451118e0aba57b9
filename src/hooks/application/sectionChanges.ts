import { ApplicationApi } from '@/api/ApplicationApi'
import { createOnce } from '../common/createOnce'

interface NewSection {
  appId: string
  name: string
}

const api = () => ApplicationApi.getInstance()

/** `key` tells one new section from the next. */
export const createSection = createOnce({
  create: ({ appId, name }: NewSection, key) => api().createSection(appId, { name }, key),
})
