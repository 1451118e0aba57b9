/*
 * Lists the people who can be tried out in the demo, keyed by the id that other demo files use for
 * them. seedPeople stores them as users, and their position in the list picks their portrait.
 * Memberships live in organizations.ts, so a change there can make the text in `shows` untrue.
 */
import type { LanguageType } from '../../src/api/types/users.ts'

/**
 * Shared by all the people below; seedPeople hashes it once and stores the same hash for each.
 */
export const password = 'harbour2024'

export interface Person {
  nickname: string
  /** Eight digits behind the prefix 852. */
  mobile: string
  languageType: LanguageType
  hasLongHair?: boolean
  /** Printed at the start: what this account is good for. */
  shows: string
}

/** By the name in front of their e-mail address, which is their id too. */
export const people = {
  grace: {
    nickname: 'Grace Chan',
    mobile: '61234501',
    hasLongHair: true,
    languageType: 'EN-US',
    shows: 'owner of Harbour Trading, in three organizations',
  },
  budi: {
    nickname: 'Budi Santoso',
    mobile: '61234502',
    languageType: 'ID',
    shows: 'manager of Harbour Trading, invited to one more',
  },
  xiaoming: {
    nickname: '李小明',
    mobile: '61234503',
    languageType: 'ZH-CN',
    shows: 'member who may create applications and rename groups',
  },
  chikeung: {
    nickname: '黃志強',
    mobile: '61234504',
    languageType: 'ZH-HK',
    shows: 'member without further rights',
  },
  priya: {
    nickname: 'Priya Shah',
    mobile: '61234505',
    hasLongHair: true,
    languageType: 'EN-US',
    shows: 'in thirteen organizations, small and large ones',
  },
  oscar: {
    nickname: 'Oscar Lim',
    mobile: '61234506',
    languageType: 'EN-US',
    shows: 'only an external collaborator of Harbour Trading',
  },
  ivy: {
    nickname: 'Ivy Tan',
    mobile: '61234507',
    hasLongHair: true,
    languageType: 'EN-US',
    shows: 'no organization yet, one pending invitation',
  },
  noah: {
    nickname: 'Noah Ng',
    mobile: '61234508',
    languageType: 'EN-US',
    shows: 'no organization, no invitation',
  },
} satisfies Record<string, Person>

/**
 * The exact names survive because `people` is checked with satisfies instead of being annotated as
 * a Record. A misspelt id therefore fails to compile wherever this type is asked for.
 */
export type PersonId = keyof typeof people

export const emailOf = (id: string) => `${id}@harbour.example`
