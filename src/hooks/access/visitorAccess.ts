import { RequestFailure } from '@/api/client/requestFailure'
import { sendToObjectStore } from '@/api/objectStore'
import { PublicWorksheetApi } from '@/api/PublicWorksheetApi'
import type { Worksheet } from '@/api/types/worksheets'
import { UploadApi } from '@/api/UploadApi'
import { chosenFields } from '../share/chosenFields'
import type { RecordAccess } from './recordAccess'
import { createVisitorSource } from './visitorSource'
import { waysIn } from './waysIn'

/** The link by which somebody came. */
export interface Visit {
  by: 'sharedPlace' | 'scannedCode' | 'publicForm'
  /** What the link is called. Each endpoint knows it by another one of these names. */
  link: {
    shareId?: string
    recordShareId?: string
    /** The form's own id, which its address doesn't tell. */
    publicFormId?: string
    /** The field that a scanned code belongs to. */
    componentId?: string
  }
  worksheetId: string
  /** The worksheet, where the link has brought it along. */
  worksheet?: Worksheet
  /** The link has another code by now, or this phone has opened another link since. */
  onLocked?: () => void
}

/** Somebody with a link, whether they have an account or not. */
export function createVisitorAccess({
  by,
  link: names,
  worksheetId: ownId,
  worksheet: known,
  onLocked,
}: Visit): RecordAccess {
  const api = PublicWorksheetApi.getInstance()
  const link = { worksheetId: ownId, ...names }
  async function read<Data>(asked: Promise<{ data: Data }>): Promise<Data> {
    try {
      return (await asked).data
    } catch (error) {
      if (error instanceof RequestFailure && error.status === 403) onLocked?.()
      throw error
    }
  }

  return {
    way: waysIn[by],
    isMember: false,
    source: createVisitorSource(link),

    async findWorksheet(worksheetId, isOutdated = false) {
      if (known && worksheetId === ownId && !isOutdated) return { worksheet: known }
      const worksheet = await read(api.getPublicWorksheet(worksheetId, link))
      return { worksheet: chosenFields(worksheet, names.componentId) }
    },
    findRecord: (worksheetId, recordId, viewId, options) =>
      read(api.getPublicRecord(recordId, { ...link, worksheetId, viewId }, options)),
    findRecords: (_worksheetId, query, options) => read(api.getPublicRecords({ ...query, ...link }, options)),
    findLinkedRecords: (worksheetId, fieldId, query) =>
      read(api.getPublicReferenceRecords(worksheetId, fieldId, { ...query, ...link })),
    findRegions: async (parentCode) => (await api.getPublicCountries({ parentCode })).data,
    isFree: async (question) =>
      (await api.publicFormCheckFieldUnique({ ...question, shareId: names.shareId })).data === true,
    upload: async (file, worksheetId, options) =>
      (await UploadApi.getInstance().upload(file, 'PUBLIC_WORKSHEET', worksheetId, options)).data,
    uploadLarge: (file, options) => sendToObjectStore(file, '', options, api.uploadPublicAppendFile),
  }
}
