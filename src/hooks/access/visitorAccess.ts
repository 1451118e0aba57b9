import { sendToObjectStore } from '@/api/objectStore'
import { PublicWorksheetApi } from '@/api/PublicWorksheetApi'
import { UploadApi } from '@/api/UploadApi'
import type { DefaultValueSource } from '@/core/defaults'
import type { RecordAccess } from './recordAccess'

/** By which kind of link somebody came. */
export interface Share {
  id: string
  kind: 'form' | 'record' | 'view'
}

/** Somebody with a link, whether they have an account or not. */
export function createVisitorAccess(share: Share): RecordAccess {
  const api = PublicWorksheetApi.getInstance()
  const shareId = share.id

  return {
    isMember: false,
    source: strangersSource,

    async findWorksheet(worksheetId) {
      const query = share.kind === 'form' ? { publicFormId: shareId } : { recordShareId: shareId }
      return { worksheet: (await api.getPublicWorksheet(worksheetId, query)).data }
    },
    findRecord: async (worksheetId, recordId, viewId) =>
      (await api.getPublicRecord(recordId, { worksheetId, shareId, viewId })).data,
    findRecords: async (worksheetId, query) =>
      (await api.getPublicRecords({ ...query, worksheetId, shareId })).data,
    findLinkedRecords: async (worksheetId, fieldId, query) =>
      (await api.getPublicReferenceRecords(worksheetId, fieldId, { ...query, shareId })).data,
    findRegions: async (parentCode) => (await api.getPublicCountries({ parentCode })).data,
    isFree: async (question) => (await api.publicFormCheckFieldUnique(question)).data === true,
    upload: async (file, worksheetId, options) =>
      (await UploadApi.getInstance().upload(file, 'PUBLIC_WORKSHEET', worksheetId, options)).data,
    async uploadLarge(file, options) {
      const path = await sendToObjectStore(file, '', options)
      return (await api.uploadPublicAppendFile({ path, name: file.name, functionName: 'WORKSHEET' })).data
    },
  }
}

/** Defaults that look into the organization stay empty for people from outside. */
const strangersSource: DefaultValueSource = {
  currentUser: null,
  findRecords: async () => [],
  findComponents: async () => [],
  findDepartments: async () => [],
  getDepartmentTree: async () => null,
  findArea: async () => null,
}
