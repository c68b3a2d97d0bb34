import { getByDotNotation } from '../../objectPath'
import { t } from '@/ui/translate'
import { type LabelFilter, labelOf } from '../inputs/choices'
import { detailsOf } from './apart'
import { type Described, joinDetails } from './pickerItems'

/** What a list offers: records, references, reference items, or plain texts. */
export interface NamedEntry {
  _id?: string
  id?: string
  name?: string
  displayName?: string
  text?: string
  uniqueName?: string
  /** A second line. */
  chooseWithListDescription?: string
  /** What a search has found out to tell it from others; no part of a reference to it. */
  details?: string
}
export type Entry = NamedEntry | string

export interface EntrySettings {
  filter?: LabelFilter
  /** Shows the id before the name. */
  includeId?: boolean
  /** The field whose text groups the entries. */
  groupBy?: string
  /** Further fields to show, with the keys of their labels. */
  additionalFields?: readonly { label: string; field: string }[]
}

export const idOf = (entry: Entry): string =>
  typeof entry === 'string' ? entry : (entry._id ?? entry.id ?? entry.name ?? '')

/** A record keeps an entry as it was when it was chosen, in the language of whoever chose it. */
export const entryIn = (list: readonly Entry[] | null | undefined, chosen: Entry): Entry =>
  list?.find((entry) => idOf(entry) === idOf(chosen)) ?? chosen

function nameOf(entry: Entry, filter?: LabelFilter): string {
  if (typeof entry === 'string') return filter ? labelOf(entry, filter) : entry
  const { name, displayName, text, uniqueName } = entry
  if (filter) return labelOf(name, filter)
  return displayName || name || text || uniqueName || ''
}

/** What a reader sees of an entry. */
export const titleOf = (entry: Entry, { filter, includeId }: EntrySettings = {}): string =>
  [includeId && idOf(entry), nameOf(entry, filter)].filter(Boolean).join(' - ')

export const describeWith =
  (settings: EntrySettings = {}) =>
  (entry: Entry): Described => {
    const key = idOf(entry)
    const title = titleOf(entry, settings)
    if (typeof entry === 'string') return { key, title }
    const { groupBy, additionalFields = [] } = settings
    const details = additionalFields.flatMap(({ label, field }) => {
      const value = getByDotNotation(entry, field)
      return value ? [`${t(label)}: ${value as string}`] : []
    })
    return {
      key,
      title,
      subtitle: joinDetails([entry.chooseWithListDescription, entry.details, ...details]),
      apart: () => detailsOf(entry),
      group: groupBy && ((getByDotNotation(entry, groupBy) as string | undefined) ?? ''),
    }
  }
