/*
 * Merges two authors' versions of a course against the version both started from. Numbers are
 * stripped from copies first, so that the general record merge sees real changes alone. The places
 * of entries in the three versions then show whether a move collides with another change; if so,
 * 'sections' becomes a conflict and entries that ended up in two lists are reduced to one.
 * Numbering comes last, on the final lists.
 */
import { isSameContent, type Merged, mergeRecord } from '@/core/records/mergeRecord'
import { copyOf } from '@/framework/records/lifeCycle/draft'
import { contentListsOf, replaceEntries } from '../authoring/courseLists'
import { prepareEmbeddedCourseForPersistence } from '../authoring/persistPrep'
import { type LmsContentItem, type LmsCourse, lmsItemIdOf } from './lmsItemModel'

/** Numbers change with every entry that comes or goes before them, which is no change of the entry itself. */
function withoutNumbers(course: LmsCourse): LmsCourse {
  // The deletions below work on a copy, so the caller's course keeps its numbers.
  const copy = copyOf(course)
  for (const section of copy.sections ?? []) if (section) delete section.order
  for (const { list } of contentListsOf(copy)) for (const entry of list) if (entry) delete entry.order
  for (const video of copy.compiledVideos ?? []) delete video.slotOrder
  return copy
}

/**
 * An entry belongs to its group if it is in one, otherwise to its section. Moving it into a group
 * of the same section therefore changes its owner.
 */
const ownersOf = (course: LmsCourse) =>
  contentListsOf(course).map(({ section, group, list }) => ({
    owner: group ? lmsItemIdOf(group) : section.sectionId,
    list,
  }))

/**
 * Owner and entry are compared together, so a move alone already makes two places differ.
 */
interface Place {
  owner?: string | null
  entry: LmsContentItem
}

const placesIn = (course: LmsCourse): Map<string | null, Place> =>
  new Map(
    ownersOf(course).flatMap(({ owner, list }) =>
      list.filter(Boolean).map((entry) => [lmsItemIdOf(entry), { owner, entry }] as const),
    ),
  )

/** An item or group that one author has moved elsewhere while the other has changed or moved it too. */
function isDisputed(before: Place, edited?: Place, newest?: Place): boolean {
  // An item that is gone from either version is left to the record merge.
  if (!edited || !newest) return false
  // Take b with 60 seconds in s0. If one author sets 90 and the other moves it to s1, there is a
  // move and all three places differ, so it is disputed. If both make the same move and nothing
  // else, the two new places are equal and it is not.
  const isMoved = [edited, newest].some(({ owner }) => owner !== before.owner)
  return (
    isMoved &&
    !isSameContent(before, edited) &&
    !isSameContent(before, newest) &&
    !isSameContent(edited, newest)
  )
}

/** What stands in two places stays where it was put here. */
function dropDoubles(course: LmsCourse, places: Map<string | null, Place>): void {
  const lists = ownersOf(course)
  const ids = lists.flatMap(({ list }) => list.map(lmsItemIdOf))
  // An id is a double from its second occurrence on: in a, b, c, b the last b has index 3 but is
  // first found at 1.
  const doubles = new Set(ids.filter((id, index) => ids.indexOf(id) < index))
  for (const { owner, list } of lists) {
    const isKept = (id: string | null) => !doubles.has(id) || places.get(id)?.owner === owner
    replaceEntries(
      list,
      list.filter((entry) => isKept(lmsItemIdOf(entry))),
    )
  }
}

/** Two authors' changes of one course. */
export function mergeCourse(before: LmsCourse, edited: LmsCourse, newest: LmsCourse): Merged<LmsCourse> {
  // The order of the three matters: the common starting point first, then the version from here,
  // then the newest.
  const [then, own, others] = [withoutNumbers(before), withoutNumbers(edited), withoutNumbers(newest)]
  const merged = mergeRecord(then, own, others)
  const record = copyOf(merged.record)
  const conflicts = new Set(merged.conflicts)
  const [ownPlaces, otherPlaces] = [placesIn(own), placesIn(others)]
  if ([...placesIn(then)].some(([id, place]) => isDisputed(place, ownPlaces.get(id), otherPlaces.get(id)))) {
    conflicts.add('sections')
    dropDoubles(record, ownPlaces)
  }
  // Must follow the dropping of doubles, since the merged record has no numbers and gaps would
  // arise if entries left afterwards.
  prepareEmbeddedCourseForPersistence(record)
  return { record, conflicts: [...conflicts] }
}
