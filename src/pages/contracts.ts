import type { ApprovalActionType } from '@/api/types/approvals'
import type { WorksheetRecord } from '@/api/types/worksheets'
import type { SubFormRow } from '@/core/fields'
import type { LegalDocument } from '@/components/legal/legalDocuments'
import type { OpenedText } from '@/components/worksheet/fields/richText/writer'
import type { OpenedRow } from '@/components/worksheet/fields/subForm/rowPage'
import type { RuleEffects } from '@/core/rules'
import type { MainRecord } from '@/hooks/form/formSetup'
import type { PageContract } from '@/platform'

/** A page takes and says nothing that isn't named here. */
type Page<Contract extends Partial<PageContract> = object> = Contract & Omit<Nothing, keyof Contract>

interface Nothing {
  arguments: object
  buttons: never
  hears: object
  tells: object
}

/** A step of an account action. Its record travels as JSON text. */
interface FlowPage {
  arguments: { params: string }
}

interface WorksheetPlace {
  appId: string
  worksheetId: string
  viewId?: string
}

/** A page that links from outside lead to. */
interface LinkEntry {
  /** There is no way back from it. */
  action?: 'redirect'
}

/** Where a new record is created from. */
type NewRecordOrigin = 'WORKSHEET' | 'SHAREVIEW' | 'REFERENCE_RECORD' | 'CALENDAR'

interface RecordPage {
  arguments: WorksheetPlace & {
    recordId?: string
    worksheetName?: string
    fromType?: string
    shareType?: string
    formState?: string
    /** In place of the record: a task about it. */
    approvalId?: string
    mode?: 'APPROVAL'
  }
  /** What the rules of the record that links this one say about its fields. */
  hears: { referenceRecordBusiness: Record<string, RuleEffects> }
  buttons: 'CANCEL' | 'SAVE' | 'MORE' | 'FLOW'
}

/** What passes between a page and those who open it. Arguments that may be missing are optional. */
interface AppPages {
  'pages/launch/index': Page
  'pages/workbench/home/index': Page<{ buttons: 'TEAM' | 'ADD' | 'SCAN' | 'SEARCH' }>
  'pages/search/index': Page<{
    hears: { acceptDataFromOpenerPage: { search: string } }
    tells: { onSearch: string }
  }>
  'pages/workbench/search/index': Page
  'pages/settings/home/index': Page
  'pages/settings/personal/index': Page
  'pages/settings/general/index': Page
  'pages/settings/general/update': Page<FlowPage>
  'pages/settings/general/bind-email': Page<FlowPage>
  'pages/settings/system/index': Page
  'pages/settings/system/site-setting': Page<{ arguments: { showBackAction?: '0' } }>
  'pages/settings/about/index': Page
  'pages/settings/about/service-agreement': Page<{ arguments: { locale?: string } }>
  'pages/settings/about/privacy-policy': Page<{ arguments: { locale?: string } }>
  'pages/settings/language/index': Page
  'pages/settings/team-management/index': Page<{ buttons: 'JOIN' }>
  'pages/settings/team-management/info': Page<{ arguments: { teamId: string } }>
  'pages/settings/team-management/more-settings': Page<{ arguments: { teamId: string } }>
  'pages/message/home/index': Page<{ buttons: 'READ' }>
  'pages/teams/contacts': Page<{ buttons: 'ADD' }>
  'pages/teams/invite': Page<{ arguments: { mobilePrefix?: string } }>
  'pages/teams/add-department': Page
  'pages/auth/login/password/index': Page<{ arguments: { mobilePrefix?: string } }>
  'pages/auth/login/phone/index': Page<{ arguments: { mobilePrefix?: string } }>
  'pages/auth/register/index': Page
  'pages/auth/verificaontion-code/index': Page<FlowPage>
  'pages/auth/forget-password/index': Page
  'pages/auth/reset-password/index': Page<FlowPage>
  'pages/auth/set-name/index': Page
  'pages/auth/set-password/index': Page<FlowPage>
  'pages/auth/validate-password/index': Page<FlowPage>
  'pages/auth/mobile-prefix-list/index': Page<{
    /** `extra`: the settings of a telephone field as JSON text. */
    arguments: { comeFrom: string; extra?: string }
    tells: { selectInternationalCode: { mobilePrefix: string } }
  }>
  /** `answerSent`: the public form that waited for the captcha has arrived. */
  'pages/auth/captcha/index': Page<FlowPage & { tells: { answerSent: void } }>
  'pages/auth/cancellation/index': Page<{ arguments: { phone?: string; email?: string } }>
  'pages/organization/list/index': Page
  'pages/organization/create/index': Page<{ arguments: { nickName?: string } }>
  'pages/organization/invited/index': Page
  'pages/use-agreement/index': Page<{ arguments: { page: LegalDocument } }>
  'pages/worksheets/index': Page<{
    arguments: { appId: string; action?: 'redirect' }
    buttons: 'MORE' | 'CREATE'
  }>
  'pages/worksheets/worksheet-table/index': Page<{
    /** The view's type tells a quick start what the view will ask for. */
    arguments: WorksheetPlace & { type?: string; viewType?: string }
    buttons: 'HOME' | 'CHART' | 'CHANGE'
  }>
  'pages/worksheets/worksheet-table/custom-pages': Page<{
    arguments: { appId: string; worksheetId: string; type?: string }
    buttons: 'CHART' | 'CHANGE'
  }>
  'pages/worksheets/worksheet-table/settings': Page<{ arguments: WorksheetPlace & { type?: string } }>
  'pages/worksheets/worksheet-table/table': Page<{
    /** What the view's records were searched and filtered by; the conditions as JSON text. */
    arguments: WorksheetPlace & { keywords?: string; filters?: string }
  }>
  'pages/worksheets/worksheet-form/index': Page<RecordPage>
  'pages/worksheets/worksheet-form/create': Page<{
    arguments: WorksheetPlace & {
      type?: NewRecordOrigin
      startDateComponentId?: string
      startDateComponentValue?: string
      /** The field of an unsaved record that awaits the new one, by a name that no other has. */
      awaitedBy?: string
    }
    buttons: 'CLOSE'
    /** The record whose reference field is about to link the new one. */
    hears: { acceptDataFromOpenerPage: MainRecord }
    /** With the new record, if it leads back to the one that it was made for. */
    tells: { createReferenceRecord: { data: string; record?: WorksheetRecord } }
  }>
  'pages/worksheets/worksheet-form/subForm': Page<{
    arguments: { appId?: string; worksheetId?: string; type: 'SUBFORM'; belongsToWorksheetId: string }
    buttons: 'CLOSE'
    hears: { acceptDataFromOpenerPage: OpenedRow }
    /** The row as it was left; a deleted one with that `operateType`. `writing` reads it as it stands, if anything is typed. */
    tells: { someEvent: SubFormRow; writing: (() => SubFormRow | undefined) | undefined }
  }>
  'pages/worksheets/worksheet-chart/index': Page<{ arguments: { appId: string; worksheetId: string } }>
  'pages/worksheets/worksheet-share/form': Page
  'pages/worksheets/video-preview': Page<{ arguments: { videoSrc: string } }>
  'pages/worksheets/rich-text-editor/index': Page<{
    /** The field's id and name. */
    arguments: { id: string; title: string }
    hears: { acceptDataFromOpenerPage: OpenedText }
    tells: { saveText: string; writing: (() => string | undefined) | undefined }
  }>
  'pages/worksheets/download-file/index': Page<{
    /** `file`: the attachment as JSON text. The others tell where it stands; a public form says nothing of that. */
    arguments: {
      file: string
      worksheetId?: string
      recordId?: string
      componentId?: string
      componentType?: string
      componentName?: string
    }
  }>
  'pages/approval-processes/index': Page<{ arguments: { type?: string }; buttons: 'SEARCH' }>
  'pages/approval-processes/approval': Page<{
    arguments: { appId: string; worksheetId: string; approvalId: string; type: ApprovalActionType }
    /** Asks whether the record is still as the page below shows it. If it isn't, that page is loaded anew. */
    hears: { acceptDataFromOpenerPage: { showNews(): Promise<boolean> } }
  }>
  'pages/download/index': Page
  'pages/download-file/index': Page
  'pages/share/view/index': Page<{ arguments: WorksheetPlace & LinkEntry }>
  'pages/share/public/view/index': Page<{ arguments: { shareId: string } & LinkEntry }>
  'pages/share/record/index': Page<RecordPage & { arguments: LinkEntry }>
  'pages/share/public/record/index': Page<{
    arguments: LinkEntry & {
      shareId: string
      shareType?: 'PUBLICVIEW'
      /** In a shared view, or on its own code. */
      recordId?: string
      /** The field whose code was scanned. */
      componentId?: string
      worksheetId?: string
      comeFrom?: 'scanCode'
    }
  }>
  /** `source`: kept with the answer, where the form has a field for it. */
  'pages/share/form/index': Page<{ arguments: LinkEntry & { shareId: string; source?: string } }>
  'pages/scan-code/redirect': Page<{
    arguments: LinkEntry & { recordId: string; componentId: string; worksheetId: string }
  }>
  'pages/scan-code/download': Page
}

declare module '@/platform/pages/contract' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface Pages extends AppPages {}
}
