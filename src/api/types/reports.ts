/** A page of blocks that an application's designer has put together. */
export interface CustomPage {
  name: string
  /** The title of a page without a name. */
  entityName?: string
  /** In the order in which they are shown. */
  components: CustomPageBlock[]
}

/** Each type has its own fields; blocks of types other than these show nothing. */
export interface CustomPageBlock {
  id: string
  type: 'SUMMARY_GRAPH' | 'VIEW' | 'RICH_TEXT' | (string & {})
  hideFlag?: boolean
  /** SUMMARY_GRAPH: the chart, and its title. */
  reportId?: string
  name?: string
  /** VIEW: where the records come from. */
  applicationId?: string
  worksheetId?: string
  viewId?: string
  worksheetDeletedFlag?: boolean
  viewDeletedFlag?: boolean
  /** RICH_TEXT: an optional heading, and the text. */
  title?: string
  extra?: { value?: string }
}
