import { hasValue, settingsOf, type Component } from '../../src/core/fields/index.ts'
import { withUnit } from '../../src/core/fields/models/number.ts'
import { shownComponent } from '../../src/core/formulas/fields.ts'

/** Office programs take a file with a longer one for broken. */
const longestFormat = 255

/** How an office program is told to write a field's numbers as the phone does; undefined where it writes them as they are. */
export function numberFormatOf(field: Component): string | undefined {
  const shown = shownComponent(field)
  const settings = settingsOf(shown, 'FORMULA', 'SUMMARY') ?? withUnit(settingsOf(shown, 'DIGIT') ?? {})
  if (!hasValue(settings.point)) return undefined
  const { point, showCommas, showPercent, prefix, suffix } = settings
  const isShare = showPercent || settingsOf(shown, 'SUMMARY')?.summaryShowType === 'PERCENT'
  const decimals = '0'.repeat(Math.min(Math.max(Number(point), 0), 15))
  const number = `${showCommas ? '#,##0' : '0'}${decimals && `.${decimals}`}${isShare ? '%' : ''}`
  const write = (sign: string) =>
    [prefix && quote(`${prefix.trim()} `), sign, number, suffix && quote(` ${suffix.trim()}`)].join('')
  const format = `${write('')};${write('-')}`
  return format.length > longestFormat ? undefined : format
}

const quote = (text: string) =>
  text
    .split('"')
    .map((part) => part && `"${part}"`)
    .join('\\"')
