import { ApplicationApi } from '@/api/ApplicationApi'
import { createOnce } from '../common/createOnce'

interface NewSection {
  appId: string
  name: string
}

const api = () => ApplicationApi.getInstance()

/** `key` tells one new section from the next. */
export const createSection = createOnce<NewSection, { id?: string }>({
  // The server needn't tell what it has made.
  create: async ({ appId, name }, key) => (await api().createSection(appId, { name }, key)).data ?? {},
  async correct(section, { appId, name }) {
    if (section.id) await api().updateSection(appId, section.id, { name })
    return section
  },
})
