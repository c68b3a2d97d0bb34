import { dayHere } from '@/core/days'

/** A contract may end on the day on which it begins. */
export const endsBeforeStart = ({ startDate, endDate }: { startDate?: number; endDate?: number }): boolean =>
  !!startDate && !!endDate && dayHere(endDate) < dayHere(startDate)
