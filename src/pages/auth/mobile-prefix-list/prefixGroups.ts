import type { TelephoneSettings } from '@/core/fields'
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
  // The Indonesian table names them in Chinese.
  const isNamed = getAppLocale() !== 'id'
  const rows = mobilePrefixOptions().map(({ name, value, countryCode }) => ({
    name: isNamed ? translate(`auth.mobilePrefixOptions.${name}`) : regionName(countryCode),
    note: `(+${value})`,
    answer: value,
  }))
  return groupByLetter(rows, nameOfRow)
}

/** The countries that a telephone field allows, with its common ones first. */
export async function listFieldPrefixes(settings = ''): Promise<PrefixGroup[]> {
  const { commonCountries, allowCountries } = readSettings(settings)
  const noteOf = ({ phone_code }: CountryDialCode) =>
    speaksChinese() ? `（+${phone_code}）` : `(+${phone_code})`
  const rows = (codes?: string[] | null): PrefixRow[] =>
    countryDialCodeList
      .filter(({ country_code }) => !codes || codes.includes(country_code))
      .map((country) => ({
        name: nameOf(country),
        note: noteOf(country),
        answer: country.country_code,
      }))

  const title = t('uniApp.worksheetForm.myCommonUse')
  const common = { letter: '#', title, items: rows(commonCountries ?? []) }
  const allowed = await groupByLetter(rows(allowCountries), nameOfRow)
  return common.items.length ? [common, ...allowed] : allowed
}

function readSettings(text: string): TelephoneSettings {
  try {
    return JSON.parse(text) ?? {}
  } catch {
    return {}
  }
}

const nameOfRow = ({ name }: PrefixRow) => name

const speaksChinese = () => getAppLocale().startsWith('zh')

/** What the browser calls a country in the app's language. */
const regionName = (code: string) =>
  new Intl.DisplayNames(getAppLocale(), { type: 'region' }).of(code) ?? code

/** The app has its own words for these. */
const ownNames: Record<string, TextKey> = {
  HK: 'auth.mobilePrefixOptions.china_hong_kong',
  MO: 'auth.mobilePrefixOptions.china_macao',
  TW: 'auth.mobilePrefixOptions.china_taiwan',
}

/** The list itself holds names in simplified Chinese. */
function nameOf({ chinese_name, country_code: code }: CountryDialCode): string {
  const locale = getAppLocale()
  if (locale === 'zh-cn') return chinese_name
  return ownNames[code] && locale !== 'id' ? t(ownNames[code]) : regionName(code)
}
