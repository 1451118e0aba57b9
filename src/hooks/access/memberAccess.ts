/*
 * Answers what pages ask about worksheets and records on behalf of a signed-in member. Questions
 * go to the API classes, and callers get the data of a reply without its envelope; a failed
 * request rejects and is left to them. Worksheet definitions come through useDefinitions, which
 * can be told to renew one. What default values ask goes through a separate source, which reads
 * the same user store that findWorksheet fills.
 */
import { RequestFailure } from '@/api/client/requestFailure'
import { session } from '@/api/client/session'
import { sendToObjectStore } from '@/api/objectStore'
import { OrganizationApi } from '@/api/OrganizationApi'
import { UploadApi } from '@/api/UploadApi'
import { WorksheetApi } from '@/api/WorksheetApi'
import { ApplicationApi } from '@/api/ApplicationApi'
import { useUserStore } from '@/stores/user'
import { tellContentsChanged } from '../application/contentsEvents'
import { useDefinitions } from '../worksheet/definitions'
import { createMemberSource } from './memberSource'
import type { RecordAccess } from './recordAccess'
import { waysIn } from './waysIn'

/** The signed-in member of an organization in one of its applications. For the setup of a page. */
export function useMemberAccess(appId: string, way = waysIn.list): RecordAccess {
  const api = WorksheetApi.getInstance()
  const definitions = useDefinitions()
  const user = useUserStore()

  // None of these functions uses `this`, so useTaskAccess can spread the object and replace some
  // of them.
  return {
    way,
    isMember: true,
    source: createMemberSource(),

    async findWorksheet(worksheetId, isOutdated = false) {
      // Both requests run side by side and both must succeed: if the user can't be loaded, the
      // worksheet isn't returned either.
      const [{ app, worksheet }] = await Promise.all([
        isOutdated ? definitions.renew(appId, worksheetId) : definitions.find(appId, worksheetId),
        // Default values and rules may name the signed-in user.
        user.userInfo.id ? undefined : user.getMe(),
      ])
      return { worksheet, role: app?.applicationPermission?.roleType }
    },
    findRecord: async (worksheetId, recordId, viewId, options) =>
      (await api.getRecordById(worksheetId, recordId, { viewId }, options)).data,
    async findRecords(worksheetId, query, options) {
      try {
        // Without this await, a rejection would pass by the catch below.
        return (await api.getRecords(worksheetId, query, options)).data
      } catch (error) {
        // Somebody has deleted the view, or the worksheet. Pages that still offer it look anew.
        if (error instanceof RequestFailure && error.status === 404) tellContentsChanged(appId)
        // The caller still has to learn of the failure; telling others of the change doesn't
        // replace it.
        throw error
      }
    },
    findLinkedRecords: async (worksheetId, fieldId, query) =>
      (await api.getReferenceRecords(worksheetId, fieldId, query)).data,
    findRegions: async (parentCode) =>
      (await ApplicationApi.getInstance().getDistrictBelongTo({ parentCode })).data,
    // Anything but a plain true counts as taken.
    isFree: async (question) =>
      (await api.worksheetCheckFieldUnique(question.worksheetId, question)).data === true,
    upload: async (file, worksheetId, options) =>
      (await UploadApi.getInstance().upload(file, 'WORKSHEET', worksheetId, options)).data,
    // The tenant is read at each upload, not when the page is set up.
    uploadLarge: (file, options) =>
      sendToObjectStore(file, session.tenantId(), options, OrganizationApi.getInstance().uploadAppendFile),
  }
}
