import { inject, provide, type InjectionKey } from 'vue'
import type { RequestOptions } from '@/api/client/requestClient'
import type { UploadOptions } from '@/api/UploadApi'
import type { PageResult } from '@/api/types/replies'
import type { RecordQuery, Region, UniqueCheck, Worksheet, WorksheetRecord } from '@/api/types/worksheets'
import type { DefaultValueSource } from '@/core/defaults'
import type { Attachment } from '@/core/fields'
import type { WayIn } from './waysIn'

/** Which linked records are asked for: those that a record has, or those that it may be linked to. */
interface LinkedRecordQuery extends RecordQuery {
  /** What is searched for; here the platform doesn't call it `keywords`. */
  keyword?: string
  recordId?: string
  relatedRecordFlag?: boolean
  permissionFlag?: boolean
  searchFilters?: string | null
  sorts?: string | null
  /** The task in whose form they are shown. */
  approvalId?: string
}

/** A worksheet for somebody: with what they may do in it. */
interface OpenedWorksheet {
  worksheet: Worksheet
  /** Their role in the application; none for people who came by a link. */
  role?: string
}

/**
 * Who is looking at worksheets and records, and how what they ask for is found. A page provides it; forms, editors and
 * lists use it and know nothing of shares.
 */
export interface RecordAccess {
  readonly way: WayIn
  /** Others learn no names of the organization's people, and only what their link is about. */
  readonly isMember: boolean
  /** Goes with each request about the record of a task. */
  readonly task?: { approvalId: string }
  /** What default values and rules ask. */
  readonly source: DefaultValueSource

  /** `isOutdated`: what is known of it isn't enough any more. */
  findWorksheet(worksheetId: string, isOutdated?: boolean): Promise<OpenedWorksheet>
  findRecord(
    worksheetId: string,
    recordId: string,
    viewId?: string,
    options?: RequestOptions,
  ): Promise<WorksheetRecord>
  findRecords(
    worksheetId: string,
    query: RecordQuery,
    options?: RequestOptions,
  ): Promise<PageResult<WorksheetRecord>>
  findLinkedRecords(
    worksheetId: string,
    fieldId: string,
    query: LinkedRecordQuery,
  ): Promise<PageResult<WorksheetRecord>>
  /** The regions below one; 0 asks for the top level. */
  findRegions(parentCode: string | 0): Promise<Region[]>
  /** Whether no other record holds the value. */
  isFree(question: UniqueCheck): Promise<boolean>
  /** Stores a picture or the like for a field of the worksheet. */
  upload(file: Blob, worksheetId: string, options?: UploadOptions): Promise<Attachment>
  /** Stores a file of any size. */
  uploadLarge(file: File, options: UploadOptions): Promise<Attachment>
}

const accessKey: InjectionKey<RecordAccess> = Symbol('record access')

export function provideRecordAccess(access: RecordAccess) {
  provide(accessKey, access)
  return access
}

export function useRecordAccess(): RecordAccess {
  const access = inject(accessKey)
  if (!access) throw new Error('The page has to say who is looking: provideRecordAccess()')
  return access
}
