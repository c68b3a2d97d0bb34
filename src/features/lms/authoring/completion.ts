import {
  isLmsItemGroup,
  lmsItemTypeOf,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseItem,
  type LmsCourseSection,
  type LmsItemGroup,
} from '../course/lmsItemModel'
import { isAuthoredCompiledVideoItem } from './compiledVideoRules'
import { visibleEntriesOf } from './courseLists'

/** Items are made empty and filled in later; a course is ready once none of them lacks anything. */

export interface AuthoringPlace {
  section: LmsCourseSection
  /** The group that holds the item; nothing for one directly in the section. */
  groupSlot: LmsItemGroup | null
}

export interface IncompleteAuthoringItem extends AuthoringPlace {
  item: LmsContentItem
  messageKey: string
}

type Maybe<Value> = Value | null | undefined

/** Old items without a class can't be opened, so their authors aren't asked for anything. */
const firstMissingOf = (item: Maybe<{ _class?: string }>): string | null =>
  (item?._class &&
    lmsItemTypeOf(item)?.required.find(({ isGiven }) => !isGiven(item as LmsCourseItem))?.message) ||
  null

/** The text about the first thing that is missing, of a video also from its checkpoints. */
export function resolveIncompleteMessageKey(item: Maybe<LmsContentItem>): string | null {
  const checkpoints = isAuthoredCompiledVideoItem(item) ? (item.attendanceGateSpecs ?? []) : []
  return [item, ...checkpoints].map(firstMissingOf).find((message) => !!message) ?? null
}

/**
 * Every item that authors see, in their order; groups are walked through, not visited. What the server has made of
 * a video isn't theirs to complete: it is made anew with the next save.
 */
export function walkAuthoringContentItems(
  course: Maybe<LmsCourse>,
  visit: (item: LmsContentItem, place: AuthoringPlace) => void,
): void {
  const seenIn = (list: Maybe<LmsContentItem[]>) =>
    visibleEntriesOf(course, list ?? []).entries.map(({ entry }) => entry)
  for (const section of course?.sections ?? [])
    for (const entry of seenIn(section?.contentItems)) {
      const groupSlot = isLmsItemGroup(entry) ? entry : null
      for (const item of groupSlot ? seenIn(groupSlot.items) : [entry]) visit(item, { section, groupSlot })
    }
}

export function findIncompleteItemsInCourse(course: Maybe<LmsCourse>): IncompleteAuthoringItem[] {
  const found: IncompleteAuthoringItem[] = []
  walkAuthoringContentItems(course, (item, place) => {
    const messageKey = resolveIncompleteMessageKey(item)
    if (messageKey) found.push({ item, ...place, messageKey })
  })
  return found
}

export const countIncompleteItemsInCourse = (course: Maybe<LmsCourse>): number =>
  findIncompleteItemsInCourse(course).length

export const findFirstIncompleteItem = (course: Maybe<LmsCourse>): IncompleteAuthoringItem | null =>
  findIncompleteItemsInCourse(course)[0] ?? null
