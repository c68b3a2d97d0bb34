import type { TulanRecord } from '@/core/records/types'
import { classToDisplayName } from '@/framework/formats'
import { typeInfo } from '@/framework/typeInfo/typeInfo'

/** How the server lists the records that refer to another one. */
export type RecordsByType = Record<string, (TulanRecord & { actualType?: string })[] | null>

export interface RecordGroup {
  type: string
  name: string
  icon?: string
  /** The type has a name, an icon and a page of its own. */
  isKnown: boolean
  records: TulanRecord[]
  /** Where only their number was read. */
  count?: number
}

/**
 * Names each type of such an answer, and gives its records the class that links need.
 *
 * @example const groups = recordGroupsOf(await get(['tag/tag-owners', tag._id]))
 */
export const recordGroupsOf = (answer: RecordsByType | null | undefined): RecordGroup[] =>
  Object.entries(answer ?? {}).map(([type, records]) => {
    const { name, icon } = typeInfo.getTypeInfo(type) ?? {}
    return {
      type,
      name: (name || classToDisplayName(type)).replaceAll('"', ''),
      icon,
      isKnown: !!name,
      records: (records ?? []).map((record) => {
        const actualType = record.actualType ?? record._class ?? type
        return { ...record, _class: actualType, type: actualType }
      }),
    }
  })
