/** A field named in a template: "<field>", or "<field~table>" for that field in the first row of a sub-form or reference. */
export interface FieldReference {
  fieldId: string
  tableId?: string
}

export type TemplatePiece = string | FieldReference

/** Ids only: "<5, >" and "<>" are comparisons. */
export const referencePattern = /<([\w-]+)(?:~([\w-]+))?>/
const everyReference = new RegExp(referencePattern, 'g')

/** Cuts templates into literal texts and field references; two texts are joined by a line break. */
export function splitFormulaTokens(texts: string[]): TemplatePiece[] {
  return texts.flatMap((text, index) => (index ? ['\n', ...splitTemplate(text)] : splitTemplate(text)))
}

/** A template's own text, without the fields in it. */
export const wordingOf = (pieces: readonly TemplatePiece[]) =>
  pieces.filter((piece) => typeof piece === 'string').join('')

/** The fields that a template names. */
export function findReferences(template: string): FieldReference[] {
  return Array.from(template.matchAll(everyReference), toReference)
}

export function toReference([, fieldId, tableId]: RegExpMatchArray): FieldReference {
  return tableId ? { fieldId: fieldId!, tableId } : { fieldId: fieldId! }
}

function splitTemplate(text: string) {
  const pieces: TemplatePiece[] = []
  let end = 0
  for (const match of text.matchAll(everyReference)) {
    if (match.index > end) pieces.push(text.slice(end, match.index))
    pieces.push(toReference(match))
    end = match.index + match[0].length
  }
  if (end < text.length) pieces.push(text.slice(end))
  return pieces
}
