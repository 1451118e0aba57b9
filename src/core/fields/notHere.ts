import type { Component, FieldValue } from './types.ts'

/** Stands in the place of a value that isn't here: it is on its way, or kept back from the user. */
export class NotHere extends Error {
  /** Resolves when the value is here. Nothing brings what is kept back. */
  readonly arrive?: () => Promise<unknown>
  /** Rows or links of which more may come. */
  readonly soFar?: unknown[]

  constructor(arrive?: () => Promise<unknown>, soFar?: unknown[]) {
    super(arrive ? 'The value is on its way' : 'The value is kept back')
    this.arrive = arrive
    this.soFar = soFar
  }
}

export const keptBack = new NotHere()

/** For calculations with the names of linked records: these may be kept back where the links themselves aren't. */
export function demandNames(link: Component, value: FieldValue) {
  const isNameless = Array.isArray(value) && value.some((record) => !record?.title)
  if (isNameless && hidesNames(link)) throw keptBack
}

/** The name of a record may be that of another one. Of a closed worksheet, no columns are known. */
function hidesNames({ type, referenceWorksheetComponents: columns }: Component): boolean {
  if (type !== 'REFERENCE_RECORD') return false
  const title = columns?.find(({ titleFlag }) => titleFlag)
  return title ? title.readable === false || hidesNames(title) : !columns?.length
}

/** Runs a calculation when all is here that it reads. Gives `keptBack` where something of that never comes. */
export async function whenHere<Result>(calculate: () => Result | Promise<Result>): Promise<Result | NotHere> {
  try {
    return await calculate()
  } catch (reason) {
    if (!(reason instanceof NotHere)) throw reason
    if (!reason.arrive) return reason
    await reason.arrive()
    return whenHere(calculate)
  }
}
