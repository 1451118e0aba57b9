import type { ComponentModel } from '@/core/fields'
import { parseDate } from '@/core/time'
import { getDateLimits } from '@/hooks/form/dateLimits'
import { coreContext, t } from '@/locales'
import { phrase } from '@/utils/phrase'
import type { FormSurroundings } from '../editor'
import type { WheelLimits } from './wheel'

type DateField = ComponentModel<'DATE' | 'DATETIME'>

const switches = { startTime: 'enableStartTime', endTime: 'enableEndTime' } as const
type LimitName = keyof typeof switches

/** A limit that was switched off may still stand in the settings. */
function readLimit({ extra }: DateField, name: LimitName) {
  return extra[switches[name]] === false ? undefined : extra[name]
}

/** The times of day between which a time field lies, as far as they are fixed. */
export function getTimeSpan(field: DateField): WheelLimits {
  const [earliest, latest] = (['startTime', 'endTime'] as const).map((name) => {
    const limit = readLimit(field, name)
    return limit?.type === 'STATIC' ? limit.value?.[0]?.text : undefined
  })
  return { earliest, latest }
}

/** Why a picked date can't be taken, in the user's language; "" when it can. */
export function findDateRefusal(
  picked: string,
  field: DateField,
  { fields, values }: Pick<FormSurroundings, 'fields' | 'values'>,
): string {
  const [start, end] = [readLimit(field, 'startTime'), readLimit(field, 'endTime')]
  const sources = [start, end].map((limit) => fields.find(({ id }) => limit?.custom === `<${id}>`))
  if (sources.some((source) => source && source.type !== field.type))
    return t('e.worksheetView.startTimeError')

  const { startTime, endTime } = getDateLimits(field, values)
  const date = parseDate(picked, coreContext)
  if (start && date?.isBefore(parseDate(startTime, coreContext))) {
    return `${phrase(t('e.worksheetView.filterType.GREATER'), t('e.operationLog.fields.beginTime'))}：${startTime}`
  }
  if (end && date?.isAfter(parseDate(endTime, coreContext))) {
    return `${phrase(t('e.worksheetView.filterType.LESS'), t('e.operationLog.fields.endTime'))}：${endTime}`
  }
  return ''
}
