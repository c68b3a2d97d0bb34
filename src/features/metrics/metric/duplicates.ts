import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import type { Metric } from './metric'

/** A company has one value for each of these: "<spec id>-03-2024". */
export const duplicateKey = ({ specRef, validOnDate }: Pick<Metric, 'specRef' | 'validOnDate'>): string =>
  `${specRef?._id}-${dayjs(validOnDate && dayHere(validOnDate)).format('MM-YYYY')}`
