/*
 * Turns a course's tree of sections, groups and items into the flat list of frames that are shown
 * one after another. A walk first collects the playable items, each with its section and innermost
 * group; a second pass compares neighbours and puts in an introduction where the section or group
 * changes. As introductions arise from items, a section or group without playable ones gets none.
 * The list of bare items comes from the same walk, so both agree on what is played and in which
 * order.
 */
import {
  isLmsItemGroup,
  isRangedLmsVideoItem,
  lmsItemClassOf,
  lmsPdfPageIndicesOrFirst,
  LmsPdfRangeItem,
  LmsVideoItem,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseItem,
  type LmsCourseSection,
  type LmsItemGroup,
} from '../course/lmsItemModel'

/** What a trainee sees at one time. Sections, groups and items are the course's own objects. */
export type LmsPlaybackFrame =
  | { kind: 'courseIntro' }
  | {
      kind: 'sectionIntro'
      section: LmsCourseSection
      sectionTitle: string
      sectionDescription: string
      sectionTraineeDirections: string
      sectionOrder: number
    }
  | {
      kind: 'groupIntro'
      section: LmsCourseSection | null
      group: LmsItemGroup
      groupTitle: string
      groupDescription: string
      groupTraineeDirections: string
    }
  | {
      kind: 'step'
      item: LmsCourseItem
      /** Which of the item's pages it shows, counted from 0; null for all but PDFs. */
      pdfSlot: number | null
      section: LmsCourseSection | null
      /** The innermost one. */
      group: LmsItemGroup | null
    }

export type LmsStepFrame = Extract<LmsPlaybackFrame, { kind: 'step' }>

/**
 * A playable item with the place where it was found. `section` is null only for items from the
 * server's flattened list.
 */
interface PlaybackEntry {
  item: LmsCourseItem
  section: LmsCourseSection | null
  group: LmsItemGroup | null
}

/**
 * Missing and blank texts both become '', so that a description of ' ' brings no introduction.
 */
const textOf = (text: unknown) => String(text ?? '').trim()

/** A video whose segments and checkpoints stand in the same list, made by the server; they are played instead. */
export function isExpandedCompiledVideoItem(
  course: LmsCourse | null | undefined,
  item: LmsContentItem | null | undefined,
): boolean {
  // Segments can carry the same key and interval as the whole video. They have to stay, or nothing
  // of it would be played.
  if (item?._class !== LmsVideoItem || isRangedLmsVideoItem(item)) return false
  const { attendanceIntervalSec, compiledVideoLogicalKey: key } = item
  const interval = Number(attendanceIntervalSec)
  // An interval that is undefined becomes NaN and one that is null becomes 0; both end here, and
  // the video is played whole.
  if (!Number.isFinite(interval) || interval < 300 || !key) return false
  // The colon after the key belongs to the comparison: for the key `K` the slot `range:K:0` counts
  // and `range:K2:0` doesn't.
  return Object.keys(course?.compiledVideoItemIdPool ?? {}).some(
    (slot) => slot.startsWith(`range:${key}:`) || slot.startsWith(`gate:${key}:`),
  )
}

function playbackEntries(course: LmsCourse): PlaybackEntry[] {
  const isPlayed = (item: LmsCourseItem) => !isExpandedCompiledVideoItem(course, item)

  const entriesOf = (
    items: readonly (LmsContentItem | null)[] | null | undefined,
    section: LmsCourseSection,
    group: LmsItemGroup | null,
  ): PlaybackEntry[] =>
    (items ?? []).flatMap((item) => {
      // Returning an empty list lets `flatMap` drop the entry: null, or an item for which no class
      // is found.
      if (!item || !lmsItemClassOf(item)) return []
      // The nested group replaces the outer one, while its items stay at the place where the group
      // stood.
      if (isLmsItemGroup(item)) return entriesOf(item.items, section, item)
      return isPlayed(item) ? { item, section, group } : []
    })

  const { sections, flattenedCourseItems } = course
  // Sorting is stable and a missing order counts as 0, so sections without one keep their given
  // sequence. The course's own array stays as it was.
  const entries = (Array.isArray(sections) ? sections : [])
    .filter((section) => !!section)
    .toSorted((one, other) => (one.order ?? 0) - (other.order ?? 0))
    .flatMap((section) => entriesOf(section.contentItems, section, null))
  // The server's list is only a fallback for when the sections yield nothing at all. Its items
  // have neither section nor group, so no such introductions precede them.
  if (entries.length || !Array.isArray(flattenedCourseItems)) return entries
  return flattenedCourseItems.flatMap((item) =>
    item && isPlayed(item) ? { item, section: null, group: null } : [],
  )
}

/** Everything that a trainee meets in a course, in order. The player and the estimates go by this list. */
export function getPlaybackFrames(course: LmsCourse | null | undefined): LmsPlaybackFrame[] {
  if (!course) return []
  // Depends on the description alone: a course with a description and no items still has this one
  // frame.
  const frames: LmsPlaybackFrame[] = textOf(course.description) ? [{ kind: 'courseIntro' }] : []
  let lastSection: LmsCourseSection | null = null
  let lastGroup: LmsItemGroup | null = null
  for (const { item, section, group } of playbackEntries(course)) {
    // Compared as objects, so two sections with the same title are both introduced. A hidden
    // introduction still makes its section the last one.
    if (section && section !== lastSection) {
      if (!section.introFrameHiddenFromTrainee) frames.push(sectionIntro(section))
      lastSection = section
      lastGroup = null
    }
    if (group !== lastGroup) {
      if (group && !group.introFrameHiddenFromTrainee) frames.push(groupIntro(group, section))
      lastGroup = group
    }
    // The keys are positions and not page numbers: the pages [4, 2] give the slots 0 and 1, one
    // frame for each. Any other item has a single frame.
    const slots =
      lmsItemClassOf(item) === LmsPdfRangeItem ? [...lmsPdfPageIndicesOrFirst(item).keys()] : [null]
    for (const pdfSlot of slots) frames.push({ kind: 'step', item, pdfSlot, section, group })
  }
  return frames
}

/** The items that are played, in order. */
export const getFlattenedItems = (course: LmsCourse | null | undefined): LmsCourseItem[] =>
  course ? playbackEntries(course).map(({ item }) => item) : []

/** Its texts, without those that are hidden from trainees. */
const introTexts = (owner: LmsCourseSection | LmsItemGroup) => ({
  title: textOf(owner.title),
  description: owner.descriptionHiddenFromTrainee ? '' : textOf(owner.description),
  directions: owner.traineeDirectionsHiddenFromTrainee ? '' : textOf(owner.traineeDirections),
})

/**
 * Whether the introduction is shown is up to the caller; here only its texts are hidden. A missing
 * order becomes 0, as in the sorting.
 */
function sectionIntro(section: LmsCourseSection): LmsPlaybackFrame {
  const { title, description, directions } = introTexts(section)
  return {
    kind: 'sectionIntro',
    section,
    sectionTitle: title,
    sectionDescription: description,
    sectionTraineeDirections: directions,
    sectionOrder: section.order ?? 0,
  }
}

function groupIntro(group: LmsItemGroup, section: LmsCourseSection | null): LmsPlaybackFrame {
  const { title, description, directions } = introTexts(group)
  return {
    kind: 'groupIntro',
    section,
    group,
    groupTitle: title,
    groupDescription: description,
    groupTraineeDirections: directions,
  }
}
