/*
 * Names a date's weekday in the user's language.
 */
import { weekdayFrom } from '@/core/calendar'
import { t } from '@/locales'

/**
 * Sunday must come first, because weekdayFrom's number is the index.
 */
const names = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'] as const

export const dayName = (date: string) => t(`el.datepicker.weeks.${names[weekdayFrom(date)]!}`)
