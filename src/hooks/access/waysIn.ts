/** What a record's page offers beside the record. */
type Tool = 'more' | 'actions' | 'steps'

/** One way to come to records. */
export interface WayIn {
  /** Members ask with their token; guests name their link and nothing else. */
  asks: 'members' | 'guests'
  /** What may become of records: a task says so field by field. */
  may: 'change' | 'add' | 'read'
  tools: readonly Tool[]
}

/** All of them, with what each allows. No page asks for more. */
export const waysIn = {
  /** From a list, or by the link that another member sent. */
  list: { asks: 'members', may: 'change', tools: ['more', 'actions', 'steps'] },
  /** From a view whose link another member sent. */
  sharedView: { asks: 'members', may: 'change', tools: ['actions', 'steps'] },
  /** From the record that links it. */
  linkingRecord: { asks: 'members', may: 'change', tools: [] },
  task: { asks: 'members', may: 'change', tools: [] },

  sharedPlace: { asks: 'guests', may: 'read', tools: [] },
  scannedCode: { asks: 'guests', may: 'read', tools: [] },
  publicForm: { asks: 'guests', may: 'add', tools: [] },
} satisfies Record<string, WayIn>
