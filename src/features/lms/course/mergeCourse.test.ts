/*
 * Exercises mergeCourse with three versions of one small course: the state both authors started
 * from, the one edited here and the colleague's newest. Small builders make the versions, and each
 * is prepared as for storage, so its entries carry numbers as they would in practice. The table
 * covers single items that are removed, moved or changed, and the two later tests cover a group
 * and a video. The assertions look at where entries stand, how they are numbered and whether
 * 'sections' is reported as a conflict.
 */
import { expect, it } from 'vitest'
import { prepareEmbeddedCourseForPersistence } from '../authoring/persistPrep'
import {
  ClickContinueAttendanceCourseItem,
  isLmsItemGroup,
  type LmsContentItem,
  type LmsCourse,
  LmsItemGroup,
  LmsVideoItem,
} from './lmsItemModel'
import { mergeCourse } from './mergeCourse'

/**
 * The seconds serve as the content of the item: a version built with 90 instead of 60 counts as
 * changed.
 */
const item = (id: string, presentWithinSec = 60): LmsContentItem => ({
  _class: ClickContinueAttendanceCourseItem,
  id,
  _id: id,
  presentWithinSec,
})

/** As stored: every entry has its number. */
function courseOf(...lists: LmsContentItem[][]): LmsCourse {
  // Section ids come from the position, so the first list is s0 in all three versions and an item
  // in another list counts as moved.
  const sections = lists.map((contentItems, index) => ({ sectionId: `s${index}`, contentItems }))
  const course = { _id: 'course', sections }
  prepareEmbeddedCourseForPersistence(course)
  return course
}

const group = (...items: LmsContentItem[]): LmsContentItem => ({
  _class: LmsItemGroup,
  id: 'g',
  _id: 'g',
  items,
})
const namesOf = (list: LmsContentItem[]): string =>
  list.map((entry) => (isLmsItemGroup(entry) ? `g(${namesOf(entry.items!)})` : entry.id)).join(' ')

const before = () => courseOf([item('a'), item('b')], [item('c')])
const added = item('new')

// In the first case the added item pushes b from number 1 to 2. That must not pass for an edit, or
// the colleague's removal of b would meet a change made here.
it.each<[string, LmsCourse, LmsCourse, string[], isAsked?: boolean]>([
  [
    'removed',
    courseOf([added, item('a'), item('b')], [item('c')]),
    courseOf([item('a')], [item('c')]),
    ['new a', 'c'],
  ],
  [
    'moved to another section',
    courseOf([added, item('a'), item('b')], [item('c')]),
    courseOf([item('a')], [item('b'), item('c')]),
    ['new a', 'b c'],
  ],
  [
    'moved while it was changed here',
    courseOf([item('a'), item('b', 90)], [item('c')]),
    courseOf([item('a')], [item('c'), item('b')]),
    ['a b', 'c'],
    true,
  ],
  [
    'changed while it was moved here',
    courseOf([item('a')], [item('c'), item('b')]),
    courseOf([item('a'), item('b', 90)], [item('c')]),
    ['a', 'c b'],
    true,
  ],
])('an item that a colleague has %s stands in one place', (_case, edited, newest, expected, isAsked) => {
  const { record, conflicts } = mergeCourse(before(), edited, newest)
  const lists = record.sections!.map(({ contentItems }) => contentItems!)
  expect(lists.map(namesOf)).toEqual(expected)
  // Numbers run from 0 without gaps in each list of the merged course, also after an entry has
  // been dropped.
  expect(lists.map((list) => list.map(({ order }) => order))).toEqual(lists.map((list) => [...list.keys()]))
  expect(conflicts).toEqual(isAsked ? ['sections'] : [])
})

it('a group that was moved here keeps what a colleague has taken out of it', () => {
  // The group moves from s0 to s1 here while its content changes there, so it is disputed. Item e
  // then stands both in the group and in s0, and it stays in the group because that is its place
  // in the edited version.
  const before = courseOf([item('a'), group(item('d'), item('e'))], [item('c')])
  const edited = courseOf([item('a')], [item('c'), group(item('d'), item('e'))])
  const newest = courseOf([item('a'), group(item('d')), item('e')], [item('c')])
  const { record, conflicts } = mergeCourse(before, edited, newest)
  expect(record.sections!.map(({ contentItems }) => namesOf(contentItems!))).toEqual(['a', 'c g(d e)'])
  expect(conflicts).toEqual(['sections'])
})

it('a video with attendance checks that a colleague has removed stays away', () => {
  const film: LmsContentItem = { _class: LmsVideoItem, id: 'film', _id: 'film', attendanceIntervalSec: 600 }
  const withFilm = (...others: LmsContentItem[]) => {
    const course = courseOf([...others, { ...film }])
    // The server's record of it.
    course.compiledVideos = [{ compiledVideoLogicalKey: 'film', sectionId: 's0' }]
    prepareEmbeddedCourseForPersistence(course)
    return course
  }
  const edited = withFilm(added, item('a'))
  const { record } = mergeCourse(withFilm(item('a')), edited, courseOf([item('a')]))
  // The new item moves the film from slot 1 to slot 2. This proves that the edited record of the
  // video does differ in its number, yet the removal still wins.
  expect(edited.compiledVideos).toMatchObject([{ slotOrder: 2 }])
  expect(record.compiledVideos).toEqual([])
  expect(record.sections![0]!.contentItems!.map(({ id }) => id)).toEqual(['new', 'a'])
})
