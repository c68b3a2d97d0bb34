import dayjs from 'dayjs'
import { dayHere } from '@/core/days'
import { i18nService } from '@/core/i18n/i18nService'
import { entityService } from './entityService'
import type { EntityReference, TulanRecord } from './types'

type Fields = Readonly<Record<string, unknown>>
type Edited = object | string | number | null | undefined

export interface DuplicateSearch {
  /** The edited record; an exact search also takes a bare value. */
  record: Edited
  /** Those that it is compared with; an exact search also takes them by some key. */
  others: readonly object[] | Readonly<Record<string, object>> | null | undefined
  field: string
  /** Upper and lower case differ. */
  exact?: boolean
}

interface DateSearch {
  record: object
  others: readonly object[] | null | undefined
  field: string
  /** Two moments of a day are the same. */
  wholeDays?: boolean
}

const isFilled = (value: unknown) => value !== undefined && value !== null && value !== ''
const fieldsOf = (record: unknown): Fields => (Object(record) === record ? (record as Fields) : {})
const listOf = (others: DuplicateSearch['others']) => Object.values(others ?? {}) as Fields[]
/** Every tenant has names of its own, and a user may work for several. */
const namedBeside = ({ ownerId }: Fields, others: DuplicateSearch['others']) =>
  listOf(others).filter((other) => !ownerId || !other.ownerId || other.ownerId === ownerId)

/** Also of Turkish names: "ELEKTRİK" is "Elektrik". */
const caseless = (value: unknown) => String(value).toUpperCase().normalize().replaceAll('İ', 'I')

function hasSameText({ record, others, field }: DuplicateSearch): boolean {
  const edited = fieldsOf(record)
  const value = edited[field]
  if (!isFilled(value)) return false
  const text = caseless(value)
  return namedBeside(edited, others).some(
    (other) => other._id !== edited._id && isFilled(other[field]) && caseless(other[field]) === text,
  )
}

function hasSameValue({ record, others, field }: DuplicateSearch): boolean {
  const edited = fieldsOf(record)
  const { _id, [field]: value } = edited
  const wanted = isFilled(value) ? value : record
  return namedBeside(edited, others).some((other) => other[field] === wanted && !(_id && other._id === _id))
}

interface Metric extends TulanRecord {
  specRef?: EntityReference
  validOnDate?: number
}

/**
 * Warns of a record that is there already, before the server has to refuse it.
 *
 * @example duplicateEntryService.isDuplicateEntryExist({ record: tag, others: tags, field: 'name' })
 */
export const duplicateEntryService = {
  isDuplicateEntryExist: (search: DuplicateSearch): boolean =>
    search.exact ? hasSameValue(search) : hasSameText(search),

  /** A date that is still text has no time, so that its whole day counts. */
  isDuplicateEntryExistBasedOnSpecifiedDate({ record, others, field, wholeDays }: DateSearch): boolean {
    const { _id, [field]: date } = fieldsOf(record)
    const moment = i18nService.getNumericDateValue(date as string | number)
    if (moment === null) return false
    const isText = typeof date === 'string' && /[./-]/.test(date)
    const isSame = (other: unknown) =>
      wholeDays || isText ? dayHere(moment) === dayHere(Number(other)) : Number(other) === moment
    return listOf(others).some((other) => other._id !== _id && isFilled(other[field]) && isSame(other[field]))
  },

  /** The ids of a company's metrics, by specification and month: "<spec id>-03-2024". Rejects when unknown. */
  async getPreviouslyAddedMetricSpecIdDateMap(
    companyId?: string,
    editedId?: string,
  ): Promise<Record<string, string>> {
    const metrics = await entityService.queryList<Metric>(
      'metric',
      companyId ? { companyIds: [companyId] } : {},
    )
    const entries = metrics.flatMap(({ _id, specRef, validOnDate }) =>
      _id && _id !== editedId && specRef?._id && validOnDate
        ? [[`${specRef._id}-${dayjs(dayHere(validOnDate)).format('MM-YYYY')}`, _id] as const]
        : [],
    )
    return Object.fromEntries(entries)
  },
}
