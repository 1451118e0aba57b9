import { ApplicationApi } from '@/api/ApplicationApi'
import { createOnce } from '../common/createOnce'

interface NewSection {
  appId: string
  name: string
}

const api = () => ApplicationApi.getInstance()

/** `key` tells one new section from the next. */
export const createSection = createOnce<NewSection, { id: string }>({
  create: async ({ appId, name }, key) => (await api().createSection(appId, { name }, key)).data,
  async correct(section, { appId, name }) {
    await api().updateSection(appId, section.id, { name })
    return section
  },
})
