/*
 * Gives default values the same kind of source as a member has, but through public endpoints that
 * are told the visitor's link. Final refusals become empty answers here too, while other failures
 * of records and fields reject.
 */
import { AreaApi } from '@/api/AreaApi'
import { quietly } from '@/api/client/requestFailure'
import { PublicWorksheetApi } from '@/api/PublicWorksheetApi'
import type { DefaultValueSource } from '@/core/defaults'
import { lookUp, lookupQuery, quietWhenRefused } from './lookups'

/** What default values ask while somebody fills in a public form. They learn nothing of the organization's people. */
export function createVisitorSource(link: object): DefaultValueSource {
  const api = PublicWorksheetApi.getInstance()
  return {
    currentUser: null,
    async findRecords(worksheetId, conditions, size) {
      // The link is spread last, so its entries win over those of the query with the same name.
      const query = { ...lookupQuery(conditions, size), ...link }
      const asked = api.getPublicRecordsByWorksheetId(worksheetId, query, quietWhenRefused)
      return (await lookUp(asked))?.records.map((record) => ({ ...record }))
    },
    findComponents: async (worksheetId) =>
      (await lookUp(api.getPublicWorksheet(worksheetId, link, quietWhenRefused)))?.components ?? [],
    // Answered without a request, in the shape that callers expect of a member's source.
    findDepartments: async () => [],
    getDepartmentTree: async () => null,
    findArea: async (keyword) =>
      (await quietly(AreaApi.getInstance().publicCodec({ keyword })))?.data ?? null,
  }
}
