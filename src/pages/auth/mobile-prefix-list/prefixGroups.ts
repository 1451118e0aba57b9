import { countryDialCodeList, type CountryDialCode } from '@/core/fields/countryDialCodes'
import { getAppLocale, t, translate, type TextKey } from '@/locales'
import { groupByLetter, type LetterGroup } from '@/utils/letterGroups'
import { mobilePrefixOptions } from './mobilePrefixOptions'

export interface PrefixRow {
  name: string
  /** The dial code in brackets. */
  note: string
  /** What the page that asks gets: a dial code, or the country for a telephone field. */
  answer: string
}

type PrefixGroup = LetterGroup<PrefixRow> & { title?: string }

export function listSignInPrefixes(): Promise<PrefixGroup[]> {
  const rows = mobilePrefixOptions().map(({ name, value }) => ({
    name: translate(`auth.mobilePrefixOptions.${name}`),
    note: `(+${value})`,
    answer: value,
  }))
  return inOwnOrder(rows)
}

/** The countries that a telephone field allows, with its common ones first. */
export async function listFieldPrefixes(settings = ''): Promise<PrefixGroup[]> {
  const { commonCountries = [], allowCountries } = readSettings(settings)
  const nameOf = countryNames()
  const noteOf = ({ phone_code }: CountryDialCode) =>
    speaksChinese() ? `（+${phone_code}）` : `(+${phone_code})`
  const rows = (codes?: string[]): PrefixRow[] =>
    countryDialCodeList
      .filter(({ country_code }) => !codes || codes.includes(country_code))
      .map((country) => ({
        name: nameOf(country),
        note: noteOf(country),
        answer: country.country_code,
      }))

  const common = { letter: '#', title: t('uniApp.worksheetForm.myCommonUse'), items: rows(commonCountries) }
  const allowed = await inOwnOrder(rows(allowCountries))
  return common.items.length ? [common, ...allowed] : allowed
}

function readSettings(text: string): { commonCountries?: string[]; allowCountries?: string[] } {
  try {
    return JSON.parse(text) ?? {}
  } catch {
    return {}
  }
}

/** By their names, as somebody who reads the app's language looks for them. */
function inOwnOrder(rows: PrefixRow[]): Promise<PrefixGroup[]> {
  const { compare } = new Intl.Collator(speaksChinese() ? 'zh-u-co-pinyin' : getAppLocale())
  return groupByLetter(
    rows.toSorted((one, other) => compare(one.name, other.name)),
    ({ name }) => name,
  )
}

/** Their names are part of the app's texts. */
const ownNames: Record<string, TextKey> = {
  HK: 'auth.mobilePrefixOptions.china_hong_kong',
  MO: 'auth.mobilePrefixOptions.china_macao',
  TW: 'auth.mobilePrefixOptions.china_taiwan',
}

const speaksChinese = () => getAppLocale().startsWith('zh')

/** The list itself holds names in simplified Chinese; the browser knows all others. */
function countryNames(): (country: CountryDialCode) => string {
  const locale = getAppLocale()
  if (locale === 'zh-cn') return ({ chinese_name }) => chinese_name
  const names = new Intl.DisplayNames(locale, { type: 'region' })
  return ({ country_code: code, english_name }) =>
    ownNames[code] ? t(ownNames[code]) : (names.of(code) ?? english_name)
}
