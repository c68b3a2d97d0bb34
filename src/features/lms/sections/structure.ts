/*
 * Changes a course in place: sections hold entries, and a group is an entry with a list of its
 * own. prepareStructure puts a stored course in order first, and the other functions then add,
 * copy or move. Whatever changes a list also renumbers it, so that the stored orders follow the
 * positions. The functions that add something return the element as read back from its list, and
 * callers go on with that one. Copying works from the top down, with new ids at each level, and
 * touches no list of the course until the copy is inserted.
 */
import { newRecordId } from '@/core/recordId'
import { clock } from '@/ui/clock'
import {
  copyOf,
  duplicateAuthoredVideoItemIdentity,
  videoItemHasAttendanceCheck,
} from '../authoring/compiledVideoRules'
import type { AuthoringPlace } from '../authoring/completion'
import { contentListsOf, renumberOrders, visibleEntriesOf } from '../authoring/courseLists'
import {
  isLmsItemGroup,
  lmsItemIdOf,
  LmsItemGroup,
  lmsItemTypes,
  LmsVideoItem,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseItem,
  type LmsCourseSection,
  type LmsItemClass,
} from '../course/lmsItemModel'

/** How authors build a course: new sections, groups and items, copies, and their order. */

/** What has a list of contents. */
export type ContentOwner = LmsCourseSection | LmsItemGroup

/**
 * A place inside a group belongs to that group; without a group slot it belongs to the section
 * itself.
 */
export const ownerOf = ({ section, groupSlot }: AuthoringPlace): ContentOwner => groupSlot ?? section

/**
 * Gives the owner's own array, not a copy, and attaches an empty one where there is none. So
 * whatever is pushed to the result is in the course, and even asking for the contents can change
 * the owner.
 */
export function contentsOf(owner: ContentOwner): LmsContentItem[] {
  if (isLmsItemGroup(owner)) return (owner.items ??= [])
  return (owner.contentItems ??= [])
}

const hiddenFlags = [
  'introFrameHiddenFromTrainee',
  'descriptionHiddenFromTrainee',
  'traineeDirectionsHiddenFromTrainee',
] as const
/** What older courses have in their place; it no longer counts. */
const formerFlags = [
  'showIntroFrameToTrainee',
  'descriptionVisibleToTrainee',
  'traineeDirectionsVisibleToTrainee',
] as const

/**
 * The former flags are deleted without a look at their values. A section with only
 * `showIntroFrameToTrainee: false` ends with `introFrameHiddenFromTrainee: false`, so the frame
 * counts as shown. A present flag that is already a boolean stays as it is.
 */
function normalizeVisibilityFlags(owner: ContentOwner): void {
  for (const flag of formerFlags) if (flag in owner) delete (owner as Record<string, unknown>)[flag]
  for (const flag of hiddenFlags) if (typeof owner[flag] !== 'boolean') owner[flag] = false
}

/** Gives a stored course what its editor relies on: lists, ids, orders and flags. */
export function prepareStructure(course: LmsCourse): void {
  // Sections need their lists before the entries are walked below.
  for (const section of (course.sections ??= [])) {
    section.sectionId ||= newRecordId()
    contentsOf(section)
    normalizeVisibilityFlags(section)
  }
  renumberOrders(course.sections)
  for (const { list } of contentListsOf(course))
    for (const entry of list) {
      // A stored list may have empty slots; they are passed over and stay where they are.
      if (!entry) continue
      // An id that the entry already has in another form is taken over before a new one is made,
      // so that what refers to it still finds it.
      entry.id ||= lmsItemIdOf(entry) ?? newRecordId()
      if (!isLmsItemGroup(entry)) continue
      contentsOf(entry)
      normalizeVisibilityFlags(entry)
    }
}

/**
 * Makes a new object at each call, with all three flags false: nothing is hidden from trainees at
 * first.
 */
const shownToTrainees = () => Object.fromEntries(hiddenFlags.map((flag) => [flag, false]))

export function addSection(course: LmsCourse): LmsCourseSection {
  const sections = (course.sections ??= [])
  sections.push({ sectionId: newRecordId(), title: '', contentItems: [], ...shownToTrainees() })
  renumberOrders(sections)
  // Read back from the list because a reactive list gives out its tracked element, while the plain
  // object that was pushed would change unnoticed by the page.
  return sections.at(-1)!
}

function newCourseItemBase(course: LmsCourse) {
  const id = newRecordId()
  const ownerId = course.ownerId as string | undefined
  return { id, _id: id, ownerId, skippable: false, creationDate: clock.now(), archived: false }
}

/**
 * The order of the spreads matters: the defaults of the class may replace values of the base, but
 * nothing replaces `_class`.
 */
export const newItem = (course: LmsCourse, itemClass: LmsItemClass): LmsCourseItem =>
  ({
    ...newCourseItemBase(course),
    ...lmsItemTypes[itemClass].defaults(),
    _class: itemClass,
  }) as LmsCourseItem

function append<Entry extends LmsContentItem>(list: LmsContentItem[], entry: Entry): Entry {
  list.push(entry)
  renumberOrders(list)
  // The list's own, which a page follows.
  return list.at(-1) as Entry
}

export const addItem = (course: LmsCourse, owner: ContentOwner, itemClass: LmsItemClass): LmsCourseItem =>
  append(contentsOf(owner), newItem(course, itemClass))

export const addMixedGroup = (course: LmsCourse, section: LmsCourseSection): LmsItemGroup =>
  append(contentsOf(section), {
    ...newCourseItemBase(course),
    _class: LmsItemGroup,
    title: '',
    description: '',
    traineeDirections: '',
    sourcePdfFileName: '',
    sourcePdfResourceRef: null,
    pageCount: null,
    pdfImportDeck: null,
    items: [],
    ...shownToTrainees(),
  } as LmsItemGroup)

/** Puts an entry behind another one and the hidden parts of that. */
export function insertAfter(
  course: LmsCourse,
  list: LmsContentItem[],
  source: LmsContentItem,
  added: LmsContentItem,
): LmsContentItem {
  // The hidden parts are found by identity with the source. An entry that is not among the visible
  // ones counts as having none.
  const hidden = visibleEntriesOf(course, list).entries.find(({ entry }) => entry === source)?.hidden ?? []
  // With A, two hidden parts of A and then B, the last hidden part is at 2, so the new entry goes
  // to 3, just before B. A source that is not in the list would give 0, the front.
  const index = list.indexOf(hidden.at(-1) ?? source) + 1
  list.splice(index, 0, added)
  renumberOrders(list)
  return list[index]!
}

/** A copy that is stored, played and compiled on its own: without what the server has made of the original. */
export function copyOfEntry<Entry extends LmsContentItem>(course: LmsCourse, entry: Entry): Entry {
  // One new id serves as both `id` and `_id`, and it replaces those that came with the copied
  // fields.
  const id = newRecordId()
  const copy: LmsContentItem = { ...copyOf(entry), id, _id: id }
  // The group's entries are copied again one by one from the original, since a plain copy would
  // leave them with the ids of the original's entries. A video without an attendance check loses
  // its compiled key, so that it does not share the original's.
  if (isLmsItemGroup(copy)) copy.items = copiesOf(course, (entry as LmsItemGroup).items)
  else if (copy._class === LmsVideoItem && videoItemHasAttendanceCheck(copy))
    duplicateAuthoredVideoItemIdentity(copy)
  else if (copy._class === LmsVideoItem) delete copy.compiledVideoLogicalKey
  return copy as Entry
}

/**
 * Takes only the visible entries, so the hidden parts are not copied, and numbers them anew:
 * orders 0 and 2 with a hidden part between them become 0 and 1.
 */
const copiesOf = (course: LmsCourse, list: readonly LmsContentItem[] | null | undefined): LmsContentItem[] =>
  visibleEntriesOf(course, list ?? []).entries.map(({ entry }, order) => ({
    ...copyOfEntry(course, entry),
    order,
  }))

/**
 * Only makes the copy; duplicateSection puts it into the course.
 */
export const copyOfSection = (course: LmsCourse, section: LmsCourseSection): LmsCourseSection => ({
  ...copyOf(section),
  sectionId: newRecordId(),
  contentItems: copiesOf(course, section.contentItems),
})

/**
 * Finds the section by identity, so a copy or an equal object gives undefined and changes nothing.
 */
export function duplicateSection(course: LmsCourse, section: LmsCourseSection): LmsCourseSection | undefined {
  const sections = course.sections ?? []
  const index = sections.indexOf(section)
  if (index < 0) return undefined
  sections.splice(index + 1, 0, copyOfSection(course, section))
  renumberOrders(sections)
  return sections[index + 1]
}

export function duplicateEntry<Entry extends LmsContentItem>(
  course: LmsCourse,
  list: LmsContentItem[],
  entry: Entry,
): Entry | undefined {
  // Without this check insertAfter would put the copy of an unknown entry at the front of the
  // list.
  if (!list.includes(entry)) return undefined
  const copy = copyOfEntry(course, entry)
  // A copied item counts as created now; a copied group keeps the date of its original.
  if (!isLmsItemGroup(copy)) copy.creationDate = clock.now()
  return insertAfter(course, list, entry, copy) as Entry
}

/** False when there is no such place. */
export function moveSection(course: LmsCourse, section: LmsCourseSection, index: number): boolean {
  const sections = course.sections ?? []
  const from = sections.indexOf(section)
  // The index is the place after the move, so the last valid one is the length less one.
  if (from < 0 || index < 0 || index >= sections.length) return false
  // The inner splice runs first, so the section is already out when it is put in. Moving A to 2 in
  // A, B, C gives B, C, A.
  sections.splice(index, 0, ...sections.splice(from, 1))
  renumberOrders(sections)
  return true
}
