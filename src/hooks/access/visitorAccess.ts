import { RequestFailure } from '@/api/client/requestFailure'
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
  /** The link has another code by now, or this phone has opened another link since. */
  onLocked?: () => void
}

/** Somebody with a link, whether they have an account or not. */
export function createVisitorAccess({
  by,
  id,
  worksheetId: ownId,
  worksheet: known,
  onLocked,
}: Visit): RecordAccess {
  const api = PublicWorksheetApi.getInstance()
  const way = waysIn[by]
  const link = { worksheetId: ownId, ...Object.fromEntries(way.linkNames.map((name) => [name, id])) }
  const withTicket = () => ({ header: ticketFor(id) })
  async function read<Data>(asked: Promise<{ data: Data }>): Promise<Data> {
    try {
      return (await asked).data
    } catch (error) {
      if (error instanceof RequestFailure && error.status === 403) onLocked?.()
      throw error
    }
  }

  return {
    way,
    isMember: false,
    source: strangersSource,

    async findWorksheet(worksheetId, isOutdated = false) {
      if (known && worksheetId === ownId && !isOutdated) return { worksheet: known }
      return { worksheet: await read(api.getPublicWorksheet(worksheetId, link, withTicket())) }
    },
    findRecord: (worksheetId, recordId, viewId, options) =>
      read(api.getPublicRecord(recordId, { ...link, worksheetId, viewId }, { ...options, ...withTicket() })),
    findRecords: (_worksheetId, query, options) =>
      read(api.getPublicRecords({ ...query, ...link }, { ...options, ...withTicket() })),
    findLinkedRecords: (worksheetId, fieldId, query) =>
      read(api.getPublicReferenceRecords(worksheetId, fieldId, { ...query, ...link }, withTicket())),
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
