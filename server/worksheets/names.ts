import type { Language } from '../base/language.ts'

interface Names {
  title: string
  view: string
  copyOf(name: string): string
}

/** What new worksheets and their parts are called. */
export const newNames: Record<Language, Names> = {
  'en-US': { title: 'Name', view: 'All records', copyOf: (name) => `Copy of ${name}` },
  id: { title: 'Nama', view: 'Semua data', copyOf: (name) => `Salinan ${name}` },
  'zh-HK': { title: '名稱', view: '全部記錄', copyOf: (name) => `${name} 副本` },
  'zh-CN': { title: '名称', view: '全部记录', copyOf: (name) => `${name} 副本` },
}
