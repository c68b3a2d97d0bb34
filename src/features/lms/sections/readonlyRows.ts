/*
 * Flattens the nested contents of a section into table rows in reading order. One recursive walk
 * hands the number of the level above down as a prefix, and a compiled video is followed at once
 * by its outline parts.
 */
import {
  buildCompiledPlaybackOutlineRows,
  type CompiledVideoOutlineRow,
} from '../authoring/compiledVideoRows'
import { isAuthoredCompiledVideoItem } from '../authoring/compiledVideoRules'
import { visibleEntriesOf } from '../authoring/courseLists'
import {
  isLmsItemGroup,
  lmsItemIdOf,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseItem,
  type LmsCourseSection,
  type LmsItemGroup,
  type LmsVideoItem,
} from '../course/lmsItemModel'

/** A line in the table of a section's contents. */
export type LmsReadonlyStructureRow = { key: string; number: string } & (
  | { kind: 'group'; group: LmsItemGroup }
  | { kind: 'item'; item: LmsCourseItem }
  | { kind: 'compiledVideo'; video: LmsVideoItem }
  /** A segment or checkpoint of the video above it. */
  | { kind: 'part'; video: LmsVideoItem; part: CompiledVideoOutlineRow }
)

/** Groups have no number of their own in the table; their items count on from their place. */
export function buildReadonlySectionRows(
  course: LmsCourse,
  section: LmsCourseSection,
): LmsReadonlyStructureRow[] {
  const rowsOf = (list: readonly LmsContentItem[], above: string): LmsReadonlyStructureRow[] =>
    visibleEntriesOf(course, list).entries.flatMap(({ entry, hidden }, index): LmsReadonlyStructureRow[] => {
      // Counted among visible entries, so hidden ones leave no gap: a video at 1.2 with two hidden
      // entries behind it is followed by 1.3.
      const number = `${above}.${index + 1}`
      const key = lmsItemIdOf(entry) ?? number
      // A group at 2.1 shows no number, yet passes 2.1 on, so its first item reads 2.1.1.
      if (isLmsItemGroup(entry))
        return [{ kind: 'group', key, number: '', group: entry }, ...rowsOf(entry.items ?? [], number)]
      if (!isAuthoredCompiledVideoItem(entry)) return [{ kind: 'item', key, number, item: entry }]
      const parts = buildCompiledPlaybackOutlineRows(course, entry, hidden)
      return [
        { kind: 'compiledVideo', key, number, video: entry },
        ...parts.map((part, position): LmsReadonlyStructureRow => ({
          kind: 'part',
          key: `${key}.${position}`,
          number: `${number}.${position + 1}`,
          video: entry,
          part,
        })),
      ]
    })
  // Sections count from 1; one that isn't in the course's list gets 0, as indexOf gives -1.
  const position = course.sections?.indexOf(section) ?? 0
  return rowsOf(section.contentItems ?? [], String(position + 1))
}
