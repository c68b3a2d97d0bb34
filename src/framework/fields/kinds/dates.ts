import type { DurationFrame } from '../dates/futureDates'
import DateInput from '../dates/DateInput.vue'
import { type DateUnit, dateUnits } from '../dates/dateUnits'
import type { DayRules } from '../dates/dayWithoutTime'
import { type DurationSettings, secondsIn, showDuration } from '../dates/durations'
import { type DateLimit, momentOfLimit } from '../dates/limits'
import type { Definitions, FieldType, KindDefinition } from '../fieldKinds'
import { dateFormat } from '../../formats'
import { t } from '@/ui/translate'

interface DateSettings {
  /** The earliest date. */
  startDate?: DateLimit | null
  /** The latest date. */
  limitFutureTo?: DateLimit | null
  /** A deadline: a date that is typed without its year is the next such day. */
  ahead?: boolean
  /** False: it can be replaced, but not taken away. */
  allowNull?: boolean
  /** Where the calendar opens while there is no date. With `period`, also the beginning of what this date ends. */
  dataDate?: DateLimit
  /**
   * What a day and a time begin or end, for a date that is typed without the time. Any other moment is then the start
   * of the working day.
   */
  period?: DayRules['period']
}

interface FutureSettings extends DateSettings {
  /** What the quick choices count from; now unless given. */
  beginningDate?: number | null
  /** Their steps. */
  durationFrame?: DurationFrame
  /** Offers "no end date". */
  allowIndefinite?: boolean
}

interface ShownDateSettings {
  /** A finished text, and what stands in brackets behind it: a detail or an age. */
  translateValues?: { v1?: string; v2?: string; age?: number }
}

/** All hold milliseconds since 1970, or what a duration counts. */
export interface DateKinds {
  /** A date without a time: everybody reads the day that was typed. */
  date: FieldType<number, DateSettings>
  dateonly: FieldType<number, DateSettings>
  dateTime: FieldType<number, DateSettings>
  dateTimeMinute: FieldType<number, DateSettings>
  dateWithFuture: FieldType<number, FutureSettings>
  dateTimeMinuteWithFuture: FieldType<number, FutureSettings>
  /** Noon of the month's first day. */
  dateMonth: FieldType<number, DateSettings>
  /** A moment of which only the time of day counts. */
  timePicker: FieldType<number>
  durationWithOptions: FieldType<number, DurationSettings>
  /** The day on which something happened; for a date without a time use "date". */
  dateReadOnly: FieldType<number, ShownDateSettings>
}

function limitsOf({ startDate, limitFutureTo }: DateSettings, unit: DateUnit) {
  const whole = unit === 'day' || unit === 'month' ? unit : undefined
  return {
    first: momentOfLimit(startDate, 'first', whole),
    last: momentOfLimit(limitFutureTo, 'last', whole),
  }
}

function dateKind<Settings extends DateSettings>(
  unit: DateUnit,
  more: KindDefinition<number, Settings> = {},
): KindDefinition<number, Settings> {
  const { show, begin = Number } = dateUnits[unit]
  return {
    input: DateInput,
    props: (settings) => {
      const { startDate: _start, limitFutureTo: _end, allowNull = true, dataDate, ...others } = settings
      return {
        ...others,
        ...limitsOf(settings, unit),
        unit,
        mayBeEmpty: allowNull,
        opensOn: momentOfLimit(dataDate, 'first', unit === 'minute' ? undefined : 'day'),
      }
    },
    show,
    check(moment, settings, wasChanged) {
      const counts = (limit: unknown) => wasChanged || typeof limit === 'number'
      const { first = -Infinity, last = Infinity } = limitsOf(
        {
          // A day that was to come once may be over now.
          startDate: counts(settings.startDate) ? settings.startDate : undefined,
          limitFutureTo: counts(settings.limitFutureTo) ? settings.limitFutureTo : undefined,
        },
        unit,
      )
      if (begin(moment) < first) return t('FORM_FIELD.TOO_EARLY', { date: show(first) })
      return begin(moment) > last ? t('FORM_FIELD.TOO_LATE', { date: show(last) }) : undefined
    },
    width: 4,
    ...more,
  }
}

const FutureDateInput = () => import('../dates/FutureDateInput.vue')

export const dateKinds: Definitions<DateKinds> = {
  date: dateKind('day'),
  dateonly: dateKind('day'),
  dateTime: dateKind('minute'),
  dateTimeMinute: dateKind('minute'),
  dateWithFuture: dateKind<FutureSettings>('day', { input: FutureDateInput }),
  dateTimeMinuteWithFuture: dateKind<FutureSettings>('minute', { input: FutureDateInput }),
  dateMonth: dateKind('month'),
  timePicker: dateKind('time'),
  durationWithOptions: {
    input: () => import('../dates/DurationInput.vue'),
    show: showDuration,
    check: (value, settings) =>
      secondsIn(value, settings) < 0 ? t('FORM_FIELD.TOO_SMALL', { min: 0 }) : undefined,
    width: 4,
  },
  dateReadOnly: {
    show(moment, { translateValues }) {
      const { v1 = dateFormat(moment), v2, age } = translateValues ?? {}
      if (age !== undefined) return t('drct_html-form-element.VALUE_WITH_AGE', { v1, age })
      return v2 ? t('drct_html-form-element.VALUE_WITH_DETAIL', { v1, v2 }) : v1
    },
    width: 4,
  },
}
