/*
 * Derives the keys that `t` accepts from the tables themselves, so that a misspelt key fails to
 * compile. These are types only and add nothing to the running app.
 */
import type english from './en-us.json'
import type indonesian from './id.json'
import type { OwnText } from './own/en-us'
import type simplified from './zh-cn.json'
import type traditional from './zh-hk.json'

/**
 * Joins the names on the way to each text: `{ a: { b: 'x' } }` gives "a.b". A list of strings
 * counts as one text.
 */
type Keys<Table> = {
  [Name in keyof Table & string]: Table[Name] extends string | string[]
    ? Name
    : `${Name}.${Keys<Table[Name]>}`
}[keyof Table & string]

/**
 * The intersection drops a key that even one table lacks.
 */
type SharedKey = Keys<typeof english> &
  Keys<typeof indonesian> &
  Keys<typeof simplified> &
  Keys<typeof traditional>

type Sections = (typeof english)['e']
type Label =
  | `${'edit' | 'create' | 'copy' | 'delete' | 'list' | 'detail' | 'show' | 'import' | 'export'}`
  | `${'create' | 'save' | 'update' | 'delete' | 'move' | 'recover' | 'copy' | 'thoroughDelete'}Successful`
  | `${'save' | 'update' | 'delete'}Fail`

/** The labels that `completeMessages` makes of two texts. */
type MadeKey = {
  [Name in keyof Sections & string]:
    | (Sections[Name] extends { title: string } ? `e.${Name}.${Label}` : never)
    | (Sections[Name] extends { fields: infer Fields }
        ? `e.${Name}.${'fill' | 'fillSelect' | 'edit'}__${keyof Fields & string}`
        : never)
}[keyof Sections & string]

/** What `t` can say in each of the four languages. */
export type TextKey = SharedKey | MadeKey | OwnText
