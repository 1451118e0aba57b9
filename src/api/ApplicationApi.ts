/*
 * Turns calls about applications, their sections, groups, templates and option sets into requests
 * to the worksheet service. Many replies pass through a fill function from gaps.ts before the
 * caller gets them; the others are handed on as they came. What the app asks first is built by
 * firstQuestions.ts, which src/ahead/questions.ts uses too, so the early request and the later one
 * have the same address and data. Most methods send a single request, but `update` and
 * `updateSection` read the present state first and merge the changes into it.
 */
import { apiRequest } from './client/apiRequest'
import type { RequestOptions } from './client/requestClient'
import { allFilled, filled, fillApplication, fillGroup, fillSection, pageFilled } from './gaps'
import {
  applicationQuestion,
  applicationsQuestion,
  groupsQuestion,
  recentQuestion,
  starredQuestion,
} from './firstQuestions'
import { onceFor, Service, wholeList, worksheet } from './service'
import type { Application, ApplicationForm, ApplicationGroup, ApplicationOwner } from './types/applications'
import type { Industry } from './types/organizations'
import type { PageQuery } from './types/replies'
import type { Region, Section } from './types/worksheets'

/** The applications of the current organization, and what hangs off them. */
export class ApplicationApi extends Service {
  /** With a `teamId`, those of an organization in which the user is an outside collaborator. */
  get = (query: PageQuery & { teamId?: string; search?: string }, options?: RequestOptions) =>
    apiRequest.getPage<Application>(...applicationsQuestion(query), options).then(pageFilled(fillApplication))
  /**
   * The question is a pair of address and data, spread into the first two arguments. Writing the
   * path out here instead could make it differ from the one that was asked ahead.
   */
  find = (applicationId: string) =>
    apiRequest.get<Application>(...applicationQuestion(applicationId)).then(filled(fillApplication))
  /** Refusals aren't shown: the handler of a task may have no access to its application. */
  findOwner = (applicationId: string) =>
    apiRequest.get<ApplicationOwner>(worksheet`/applications/${applicationId}`, {}, { ownWords: true })
  create = (body: ApplicationForm, creationKey: string) =>
    apiRequest
      .post<Application>(worksheet`/applications`, body, onceFor(creationKey))
      .then(filled(fillApplication))
  /** The server takes the settings whole, so those that others have changed meanwhile are read first. */
  update = async (applicationId: string, changes: Partial<ApplicationForm>) => {
    // Neither read needs the other, so they run side by side. If one fails, the whole call fails
    // and nothing is written.
    const [{ data: app }, { data: groups }] = await Promise.all([
      this.find(applicationId),
      this.getApplicationGroups(wholeList),
    ])
    const { name, description, icon, iconColor, teamId } = app
    // An application doesn't name its group, so the group is found from the other side, by the ids
    // that it lists. Groups of another type than USER may list the application too and are passed
    // over. This needs the whole list of groups: one left out would count as no group.
    const group = groups.records.find(
      ({ type, applicationIds }) => type === 'USER' && applicationIds.includes(applicationId),
    )
    // An application in no such group is sent with an empty groupId.
    const form: ApplicationForm = { name, description, icon, iconColor, teamId, groupId: group?.id ?? '' }
    // The changes come last and win. With { name: "Stock" } for an application "Sales" in group
    // "g1", the name goes out as "Stock", while groupId "g1" and the rest stay as they were read.
    // A key that is present but undefined also overwrites the value read.
    return apiRequest
      .put<Application>(worksheet`/applications/${applicationId}`, { ...form, ...changes })
      .then(filled(fillApplication))
  }
  /** Moves the application to the recycle bin. */
  delete = (applicationId: string) => apiRequest.put(worksheet`/applications/${applicationId}/recycle`)
  /**
   * Sends a real DELETE, while `delete` above only asks for a move to the recycle bin, which
   * restoreApplication can ask to undo.
   */
  deleteCompletely = (applicationId: string) => apiRequest.delete(worksheet`/applications/${applicationId}`)
  restoreApplication = (applicationId: string) =>
    apiRequest.put(worksheet`/applications/${applicationId}/recover`)
  /**
   * Unlike in `create`, the reply isn't passed through fillApplication, so callers get it with
   * whatever gaps it has.
   */
  copyApplication = (applicationId: string, body: { applicationGroupId: string }, creationKey: string) =>
    apiRequest.post<Application>(worksheet`/applications/${applicationId}/copy`, body, onceFor(creationKey))
  moveApplicationGroup = (applicationId: string, body: object) =>
    apiRequest.post(worksheet`/applications/${applicationId}/move`, body)
  getApplicationsRecycles = (query: object) => apiRequest.get(worksheet`/applications/recycles`, query)
  batchSort = (body: object) => apiRequest.put(worksheet`/applications/batch_sort`, body)
  /**
   * This reply and that of the starred applications are plain lists without a page around them,
   * hence allFilled and not pageFilled.
   */
  getRecentlyAccessedApp = (query: PageQuery, options?: RequestOptions) =>
    apiRequest.getList<Application>(...recentQuestion(query), options).then(allFilled(fillApplication))

  getStarApplication = (options?: RequestOptions) =>
    apiRequest.getList<Application>(...starredQuestion(), options).then(allFilled(fillApplication))
  starApplication = (body: { applicationId: string }) => apiRequest.post(worksheet`/star_applications`, body)
  delStarApplication = (applicationId: string) =>
    apiRequest.delete(worksheet`/star_applications/${applicationId}`)
  sortStarApplication = (body: object) => apiRequest.put(worksheet`/star_applications/batch_sort`, body)

  getSections = (applicationId: string, query?: object) =>
    apiRequest
      .getPage<Section>(worksheet`/applications/${applicationId}/sections`, query)
      .then(pageFilled(fillSection))
  /**
   * The same request as getSections without a query; the records come as the server nests them.
   */
  getSectionsTree = (applicationId: string) => this.getSections(applicationId)
  /**
   * The reply isn't passed through fillSection, unlike the sections that getSections returns.
   */
  findSection = (applicationId: string, sectionId: string) =>
    apiRequest.get<Section>(worksheet`/applications/${applicationId}/sections/${sectionId}`)
  createSection = (applicationId: string, body: { name: string }, creationKey: string) =>
    apiRequest.post(worksheet`/applications/${applicationId}/sections`, body, onceFor(creationKey))
  /** The server takes a section whole, so that what others have changed in it meanwhile is read first. */
  updateSection = async (applicationId: string, sectionId: string, changes: Partial<Section>) => {
    // Takes the section from the list and not from findSection, so it arrives with its gaps filled
    // before it is sent back.
    const { data } = await this.getSections(applicationId)
    const section = data.records.find(({ id }) => id === sectionId)
    // Later entries win: first the section as read, then the changes. Renaming { id: "s1", name:
    // "A" } with { name: "B" } sends id "s1" and name "B". If the list doesn't hold the section,
    // its spread adds nothing and only applicationId and the changes are sent.
    return apiRequest.put(worksheet`/applications/${applicationId}/sections/${sectionId}`, {
      applicationId,
      ...section,
      ...changes,
    })
  }
  deleteSection = (applicationId: string, sectionId: string, body: object) =>
    apiRequest.delete(worksheet`/applications/${applicationId}/sections/${sectionId}`, body)
  /**
   * The order of sectionIds is the message here, so callers pass the ids in the order wanted.
   */
  sectionBatchSort = (applicationId: string, body: { sectionIds: string[] }) =>
    apiRequest.put(worksheet`/applications/${applicationId}/sections/batch_sort`, { applicationId, ...body })

  getApplicationGroups = (query: PageQuery, options?: RequestOptions) =>
    apiRequest.getPage<ApplicationGroup>(...groupsQuestion(query), options).then(pageFilled(fillGroup))
  createApplicationGroups = (body: { name: string }, creationKey: string) =>
    apiRequest
      .post<ApplicationGroup>(worksheet`/application_groups`, body, onceFor(creationKey))
      .then(filled(fillGroup))
  updateApplicationGroups = (groupId: string, body: { name: string }) =>
    apiRequest.put(worksheet`/application_groups/${groupId}`, body)
  deleteApplicationGroups = (groupId: string) => apiRequest.delete(worksheet`/application_groups/${groupId}`)
  appGroupsBatchSort = (body: object) => apiRequest.put(worksheet`/application_groups/batch_sort`, body)
  getGroupApplications = (query: object) =>
    apiRequest.get(worksheet`/application_groups/group_applications`, query)
  GroupAddApplications = (body: object) => apiRequest.post(worksheet`/application_groups/batch_update`, body)
  /**
   * Not the same request as GroupAddApplications: this is a PUT to `batch`, that one a POST to
   * `batch_update`.
   */
  appGroupsBatchUpdate = (body: object) => apiRequest.put(worksheet`/application_groups/batch`, body)

  getIndustriesList = () => apiRequest.getList<Industry>(worksheet`/industries`)
  /** The regions below one; 0 asks for the top level. */
  getDistrictBelongTo = (query: { parentCode: string | 0 }) =>
    apiRequest.getList<Region>(worksheet`/countries`, query)
  getDistrictName = (query: object) => apiRequest.get(worksheet`/countries/load_city`, query)

  getClassifications = () => apiRequest.get(worksheet`/application_template_classifies`)
  getApplicationTemplates = (query: object) => apiRequest.get(worksheet`/application_templates`, query)
  findApplicationTemplates = (templateId: string) =>
    apiRequest.get(worksheet`/application_templates/${templateId}`)
  /**
   * Fields are set from top to bottom, so this line has to stay below findApplicationTemplates.
   * Above it, the value would still be undefined.
   */
  publicApplicationTemplates = this.findApplicationTemplates
  /**
   * Goes out as a GET, so the settings travel as a query and not as a body.
   */
  templateAppInstall = (templateId: string, query: object) =>
    apiRequest.get(worksheet`/application_templates/${templateId}/install`, query)

  getOptionSetList = (applicationId: string) =>
    apiRequest.get(worksheet`/applications/${applicationId}/option_sets`)
  getOptionSetDetail = (applicationId: string, optionSetId: string) =>
    apiRequest.get(worksheet`/applications/${applicationId}/option_sets/${optionSetId}`)
  /**
   * `get_option` stands where getOptionSetDetail has an id; the set is picked by the query
   * instead.
   */
  getOptionSetDetailByCode = (applicationId: string, query: object) =>
    apiRequest.get(worksheet`/applications/${applicationId}/option_sets/get_option`, query)
  createOptionSet = (applicationId: string, body: object) =>
    apiRequest.post(worksheet`/applications/${applicationId}/option_sets`, body)
  /**
   * Nothing is read and merged first as in `update`, so the body has to hold all that the server
   * is to get.
   */
  updateOptionSet = (applicationId: string, optionSetId: string, body: object) =>
    apiRequest.put(worksheet`/applications/${applicationId}/option_sets/${optionSetId}`, body)
  deleteOptionSet = (applicationId: string, optionSetId: string) =>
    apiRequest.delete(worksheet`/applications/${applicationId}/option_sets/${optionSetId}`)
  customToOptionSet = (applicationId: string, body: object) =>
    apiRequest.post(worksheet`/applications/${applicationId}/option_sets/custom_to_optionSet`, body)
  getOptionSetReferenceComponents = (applicationId: string, optionSetId: string) =>
    apiRequest.get(
      worksheet`/applications/${applicationId}/option_sets/${optionSetId}/get_reference_components`,
    )
}
