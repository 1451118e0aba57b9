import { countryDialCodeList, type CountryDialCode } from '@/core/fields/countryDialCodes'
import { getAppLocale, t } from '@/locales'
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
    name: t(`auth.mobilePrefixOptions.${name}`),
    note: `(+${value})`,
    answer: value,
  }))
  return groupByLetter(rows, ({ name }) => name)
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
  const allowed = await groupByLetter(rows(allowCountries), ({ name }) => name)
  return common.items.length ? [common, ...allowed] : allowed
}

function readSettings(text: string): { commonCountries?: string[]; allowCountries?: string[] } {
  try {
    return JSON.parse(text) ?? {}
  } catch {
    return {}
  }
}

/** Their names are part of the app's texts. */
const ownNames: Record<string, string> = { HK: 'china_hong_kong', MO: 'china_macao', TW: 'china_taiwan' }

const speaksChinese = () => getAppLocale().startsWith('zh')

function countryNames(): (country: CountryDialCode) => string {
  if (speaksChinese()) return ({ chinese_name }) => chinese_name
  const names = new Intl.DisplayNames(getAppLocale(), { type: 'region' })
  return ({ country_code: code, english_name }) =>
    ownNames[code] ? t(`auth.mobilePrefixOptions.${ownNames[code]}`) : (names.of(code) ?? english_name)
}
