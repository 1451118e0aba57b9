/** A tree of texts. A text is found by the names on the way to it, joined by dots. */
export interface Messages {
  [name: string]: string | string[] | Messages
}

type Texts = Record<string, string>
type Section = Messages & { title?: string; fields?: Texts }

/** The parts of a stored table that completing it reads and changes. */
interface Catalog {
  auth: { fields: Texts }
  common: Texts & { time: Texts }
  e: Record<string, Section> & { auth: Section }
  validations: { names?: Texts }
}

const labelsAfterTitle = {
  list: 'list',
  show: 'detail',
  import: 'import',
  export: 'export',
  createSuccessful: 'createSuccessful',
  saveSuccessful: 'saveSuccessful',
  updateSuccessful: 'updateSuccessful',
  deleteSuccessful: 'deleteSuccessful',
  moveSuccessful: 'moveSuccessful',
  recoverSuccessful: 'recoverSuccessful',
  copySuccessful: 'copySuccessful',
  thoroughDeleteSuccessful: 'thoroughDeleteSuccessful',
  saveFail: 'saveFail',
  updateFail: 'updateFail',
  deleteFail: 'deleteFail',
}
const labelsBeforeTitle = ['edit', 'create', 'copy', 'delete']
const labelsBeforeField = ['fill', 'fillSelect', 'edit']

/** Adds to a table what it lacks, and what follows from it: labels made of two texts, texts known under a second name. */
export function completeMessages(messages: unknown, ownTexts: Texts): Messages {
  for (const [key, text] of Object.entries(ownTexts)) addText(messages as Messages, key.split('.'), text)
  const { auth, common, e, validations } = messages as Catalog

  e.auth.fields = { ...auth.fields, ...e.auth.fields }
  common.time.LAST_MONTH = common.time.PAST_MONTH!
  common.time.LAST_YEAR = common.time.PAST_YEAR!
  common.time.NE_MONTH_FROM_NOW = common.time.ONE_MONTH_FROM_NOW!

  validations.names = {}
  for (const [name, section] of Object.entries(e)) {
    const { title, fields = {} } = section
    if (title) {
      for (const [label, word] of Object.entries(labelsAfterTitle)) section[label] = title + common[word]
      for (const word of labelsBeforeTitle) section[word] = common[word] + title
    }
    for (const [field, text] of Object.entries(fields)) {
      validations.names[`${name}__${field}`] = text
      for (const word of labelsBeforeField) section[`${word}__${field}`] = common[word] + text
    }
  }
  return messages as Messages
}

/** The table's own text counts. */
function addText(messages: Messages, [name = '', ...rest]: string[], text: string) {
  if (rest.length) addText((messages[name] ??= {}) as Messages, rest, text)
  else messages[name] ??= text
}
