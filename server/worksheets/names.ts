/*
 * Gives the default names for new things in the reader's language, looked up by locale.
 */
import type { AppLocale } from '../../src/core/context.ts'

interface Names {
  title: string
  view: string
  /**
   * A function, because the word order differs: "Orders" becomes "Copy of Orders", but "Orders 副本"
   * in Chinese.
   */
  copyOf(name: string): string
}

/** What new worksheets and their parts are called. */
export const newNames: Record<AppLocale, Names> = {
  'en-us': { title: 'Name', view: 'All records', copyOf: (name) => `Copy of ${name}` },
  id: { title: 'Nama', view: 'Semua data', copyOf: (name) => `Salinan ${name}` },
  'zh-hk': { title: '名稱', view: '全部記錄', copyOf: (name) => `${name} 副本` },
  'zh-cn': { title: '名称', view: '全部记录', copyOf: (name) => `${name} 副本` },
}
