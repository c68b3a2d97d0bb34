/*
 * Takes month and weekday names from dayjs while its locale is Azerbaijani, and leaves the rest to
 * Vuetify's adapter.
 */
import dayjs from 'dayjs'
import { VuetifyDateAdapter } from 'vuetify/date/adapters/vuetify'

const patterns: Record<string, string> = {
  month: 'MMMM',
  monthShort: 'MMM',
  monthAndYear: 'MMMM YYYY',
  fullDateWithWeekday: 'D MMMM YYYY, dddd',
}

/** Chrome, Edge and Opera call December "M12" in Azerbaijani. The date library knows the names. */
export class DateNames extends VuetifyDateAdapter {
  override format(date: Date, name: string): string {
    // A format without a pattern gives undefined here and so goes to the adapter.
    const pattern = dayjs.locale() === 'az' && patterns[name]
    return pattern ? dayjs(date).format(pattern) : super.format(date, name)
  }

  override getWeekdays(...settings: Parameters<VuetifyDateAdapter['getWeekdays']>): string[] {
    // Day 7 is the Sunday after day 6, so the week starts on Monday.
    return dayjs.locale() === 'az'
      ? [1, 2, 3, 4, 5, 6, 7].map((day) => dayjs().day(day).format('dd'))
      : super.getWeekdays(...settings)
  }
}
