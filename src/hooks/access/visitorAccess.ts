import { sendToObjectStore } from '@/api/objectStore'
import { PublicWorksheetApi } from '@/api/PublicWorksheetApi'
import type { Worksheet } from '@/api/types/worksheets'
import { UploadApi } from '@/api/UploadApi'
import type { DefaultValueSource } from '@/core/defaults'
import { ticketFor } from '../share/linkTickets'
import type { RecordAccess } from './recordAccess'
import { waysIn } from './waysIn'

/** The link by which somebody came. */
export interface Visit {
  by: 'sharedPlace' | 'scannedCode' | 'publicForm'
  /** Of the share or the form; with a scanned code, that of the field that the code belongs to. */
  id: string
  worksheetId: string
  /** The worksheet, where the link has brought it along. */
  worksheet?: Worksheet
}

/** Somebody with a link, whether they have an account or not. */
export function createVisitorAccess({ by, id, worksheetId: ownId, worksheet: known }: Visit): RecordAccess {
  const api = PublicWorksheetApi.getInstance()
  const way = waysIn[by]
  const link = { worksheetId: ownId, ...Object.fromEntries(way.linkNames.map((name) => [name, id])) }
  const withTicket = () => ({ header: ticketFor(id) })

  return {
    way,
    isMember: false,
    source: strangersSource,

    async findWorksheet(worksheetId, isOutdated = false) {
      if (known && worksheetId === ownId && !isOutdated) return { worksheet: known }
      return { worksheet: (await api.getPublicWorksheet(worksheetId, link, withTicket())).data }
    },
    findRecord: async (worksheetId, recordId, viewId, options) =>
      (await api.getPublicRecord(recordId, { ...link, worksheetId, viewId }, { ...options, ...withTicket() }))
        .data,
    findRecords: async (_worksheetId, query, options) =>
      (await api.getPublicRecords({ ...query, ...link }, { ...options, ...withTicket() })).data,
    findLinkedRecords: async (worksheetId, fieldId, query) =>
      (await api.getPublicReferenceRecords(worksheetId, fieldId, { ...query, ...link }, withTicket())).data,
    findRegions: async (parentCode) => (await api.getPublicCountries({ parentCode })).data,
    isFree: async (question) =>
      (await api.publicFormCheckFieldUnique({ ...question, shareId: id })).data === true,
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
