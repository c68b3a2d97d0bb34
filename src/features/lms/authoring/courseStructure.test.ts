/*
 * Runs moving, removing, copying, row building and saving against one shared course, in which the
 * videos V and W stand expanded among plain items. The course is built anew before each test,
 * though some tests put their own in its place. `list` is the live array of the first section, so
 * `ids()` shows a change only if the code edits that array in place. The pool of ids in the course
 * is what ties the parts to their video, and most expectations depend on it.
 */
import { reactive } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import {
  ClickContinueAttendanceCourseItem,
  LmsHtmlContentItem,
  LmsItemGroup,
  LmsVideoItem,
  QuizUserAttendanceCheckpointCourseItem,
  type LmsContentItem,
  type LmsCourse,
} from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import {
  createCompiledVideo,
  duplicateCompiledVideo,
  removeCompiledVideoFromCourse,
  writeCompiledVideoToItem,
} from '../compiledVideo/recordEditing'
import { copyOfEntry, copyOfSection } from '../sections/structure'
import { removeEntry, removeSection } from './compiledVideoRecords'
import {
  buildCompiledPlaybackOutlineRows,
  refreshAllAuthoringRowsInCourse,
  refreshAuthoringRowsForSlot,
} from './compiledVideoRows'
import { moveEntry, moveEntryInList, visibleEntriesOf } from './courseLists'
import { prepareCompiledVideosForPersistence } from './persistPrep'

/**
 * Both id fields are filled, so the test of copies can tell that neither is carried over.
 */
const text = (id: string): LmsContentItem => ({ _class: LmsHtmlContentItem, id, _id: id })
const click = (id: string): LmsContentItem => ({ _class: ClickContinueAttendanceCourseItem, id })
/**
 * The key "q" returns as the last part of the pool key "gate:V:q", which links this wish of the
 * author to the item made from it.
 */
const quiz = { _class: QuizUserAttendanceCheckpointCourseItem, logicalKey: 'q' } as const

/** 25 minutes with a quiz after ten and nothing after twenty, as the server has expanded it. */
const compiledVideo = (key: string): LmsContentItem[] => [
  {
    _class: LmsVideoItem,
    id: key,
    videoRef: { _id: 'film', name: 'Film', durationInMilliseconds: 1_500_000 },
    attendanceIntervalSec: 600,
    compiledVideoLogicalKey: key,
    attendanceGateSpecs: [quiz, null],
  },
  { _class: LmsVideoItem, id: `${key}0`, segmentStartSec: 0, segmentEndSec: 600 },
  { _class: QuizUserAttendanceCheckpointCourseItem, id: `${key}q` },
  { _class: LmsVideoItem, id: `${key}1`, segmentStartSec: 600, segmentEndSec: 1200 },
  { _class: LmsVideoItem, id: `${key}2`, segmentStartSec: 1200, segmentEndSec: 1500 },
  click(`${key}end`),
]
/**
 * The middle part of a pool key names the video: "gate:V:q" with the value "Vq" says that the item
 * Vq belongs to V. Without such notes, parts are recognised by their film and position instead.
 */
const poolOf = (key: string) => ({
  [`range:${key}:0`]: `${key}0`,
  [`gate:${key}:q`]: `${key}q`,
  [`range:${key}:1`]: `${key}1`,
  [`range:${key}:2`]: `${key}2`,
  [`gate:${key}:completion`]: `${key}end`,
})
/**
 * The order matters: the video comes first and its parts follow without a gap, which is how a
 * block is recognised.
 */
const all = (key: string) => [key, `${key}0`, `${key}q`, `${key}1`, `${key}2`, `${key}end`]

let course: LmsCourse
let list: LmsContentItem[]
const ids = (entries: LmsContentItem[] = list) => entries.map(({ id }) => id)
/**
 * Reads what the last refresh left in the working state, so a refresh has to come first; without
 * rows the result is undefined.
 */
const rowsOf = (owner: object) =>
  workingStateOf(owner).authoringRows?.map(({ kind, slot }) => `${kind} ${slot.id}`)

// "mine" is a checkpoint right behind the parts of W. No note mentions it, so it has to stay
// visible as the author's own.
beforeEach(() => {
  // Pages hold reactive records.
  course = reactive({
    sections: [
      {
        sectionId: 's1',
        contentItems: [text('A'), ...compiledVideo('V'), text('B'), ...compiledVideo('W'), click('mine')],
      },
      { sectionId: 's2', contentItems: [] },
    ],
    compiledVideos: [],
    compiledVideoItemIdPool: { ...poolOf('V'), ...poolOf('W') },
  })
  // Read back through the reactive course, because entries are found by identity and a raw object
  // is not equal to its proxy.
  list = course.sections![0]!.contentItems!
})

it('shows authors the videos, but not what the server made of them', () => {
  // A segment that neither a note nor a video before it accounts for, so it is expected as a row
  // of its own.
  list.push({ _class: LmsVideoItem, id: 'cut', segmentStartSec: 0, segmentEndSec: 9 })
  refreshAllAuthoringRowsInCourse(course)
  const [section] = course.sections!
  expect(rowsOf(section!)).toEqual([
    'slot A',
    'compiledVideo V',
    'slot B',
    'compiledVideo W',
    'slot mine',
    'slot cut',
  ])
  const [, row] = workingStateOf(section!).authoringRows!
  const outline = row?.kind === 'compiledVideo' ? row.playbackOutline : []
  // A checkpoint has the time at which the segment before it ends: V0 ends at 600 and Vq stands at
  // 600. Nothing stands at 1200, where the spec is null.
  const parts = outline.map((part) => [part.item?.id, part.kind === 'video' ? part.endSec : part.atSec])
  expect(parts).toEqual([
    ['V0', 600],
    ['Vq', 600],
    ['V1', 1200],
    ['V2', 1500],
    ['Vend', 1500],
  ])
  const preview = row?.kind === 'compiledVideo' ? row.checkpointPreview : []
  expect(preview.map(({ typeKey }) => typeKey)).toEqual(['quiz', 'none', 'clickContinue'])

  const video = list[1] as LmsVideoItem
  // The key stays "q" but the class changes, so the quiz Vq no longer fits. The outline then has
  // to show the new spec without an item.
  video.attendanceGateSpecs = [{ _class: ClickContinueAttendanceCourseItem, logicalKey: 'q' }, null]
  const [, changed] = buildCompiledPlaybackOutlineRows(course, video, list)
  expect(changed).toMatchObject({ item: null, spec: { _class: ClickContinueAttendanceCourseItem } })
})

it('shows a video that was never saved as it will be played, and keeps a checkpoint put after it in sight', () => {
  const [video] = compiledVideo('N')
  course = { sections: [{ sectionId: 's1', contentItems: [video!, click('mine')] }] }
  // With 1500 seconds and a check each 600, the segments end at 600, 1200 and 1500. The null spec
  // at 1200 gives no row, which leaves three segments and two checkpoints, none with an item yet.
  const outline = buildCompiledPlaybackOutlineRows(course, video as LmsVideoItem)
  expect(outline.map(({ kind, item }) => [kind, item])).toEqual([
    ['video', null],
    ['checkpoint', null],
    ['video', null],
    ['video', null],
    ['checkpoint', null],
  ])
  // Without notes, a checkpoint directly behind the whole video is not taken for a part, since a
  // segment would have to come first.
  expect(refreshAuthoringRowsForSlot(course, course.sections![0])).toHaveLength(2)
})

it('takes parts without a note of the server for those of the video before them, but no other content', () => {
  const film = { videoRef: { _id: 'film', name: 'Film' } }
  const parts = compiledVideo('V').map((part) => (part._class === LmsVideoItem ? { ...part, ...film } : part))
  const cut = { _class: LmsVideoItem, id: 'cut', segmentEndSec: 9, videoRef: { _id: 'other', name: 'Other' } }
  // The empty default pool makes the code judge by film and position; passing a pool makes the
  // notes alone decide.
  const idsSeen = (entries: LmsContentItem[], pool = {}) =>
    visibleEntriesOf({ compiledVideoItemIdPool: pool }, entries).entries.map(({ entry }) => entry.id)
  expect(idsSeen([...parts, cut])).toEqual(['V', 'cut'])
  // The same film is not enough once there are notes: "cut" has none, so it stays visible.
  expect(idsSeen([...parts, { ...cut, ...film }], poolOf('V'))).toEqual(['V', 'cut'])

  // They may be an author's own, so removing the video before them doesn't remove them.
  course = { sections: [{ contentItems: parts }] }
  removeEntry(course, parts, parts[0]!)
  // With the whole video gone, nothing claims the five parts any more, and they appear as ordinary
  // entries.
  expect(idsSeen(parts)).toEqual(all('V').slice(1))
})

it('moves entries over whole videos, and videos with their parts', () => {
  // A is at index 0, V and its parts take 1 to 6, and B is at 7.
  const [a, , , , , , , b] = list
  const video = () => list.find(({ id }) => id === 'V')!
  expect(moveEntryInList(course, list, a!, -1)).toBe(false)
  // One visible step takes A past six entries, because the five hidden parts travel with V.
  expect(moveEntryInList(course, list, a!, 1)).toBe(true)
  expect(ids()).toEqual([...all('V'), 'A', 'B', ...all('W'), 'mine'])
  moveEntryInList(course, list, b!, 1)
  moveEntryInList(course, list, a!, 1)
  expect(ids()).toEqual([...all('V'), ...all('W'), 'A', 'B', 'mine'])
  moveEntryInList(course, list, video(), 1)
  expect(ids()).toEqual([...all('W'), ...all('V'), 'A', 'B', 'mine'])
  // Orders count hidden entries too, so they equal the plain array indices.
  expect(list.map(({ order }) => order)).toEqual([...list.keys()])
  const other = course.sections![1]!.contentItems!
  expect(moveEntry(course, video(), { from: list, to: other, index: 0 })).toBe(true)
  expect(ids(other)).toEqual(all('V'))
  // Index 1 counts visible entries: A lands behind V and its five parts, at array index 6.
  expect(moveEntry(course, a!, { from: list, to: other, index: 1 })).toBe(true)
  expect([ids(), ids(other)]).toEqual([
    [...all('W'), 'B', 'mine'],
    [...all('V'), 'A'],
  ])
})

it('removes a video with all that was made of it', () => {
  course.compiledVideos = [{ compiledVideoLogicalKey: 'V', sectionId: 's1', attendanceIntervalSec: 600 }]
  removeEntry(course, list, list[1]!)
  // A refresh gives a record without an item a new one, so V would come back here if its record
  // had stayed.
  refreshAllAuthoringRowsInCourse(course)
  expect(ids()).toEqual(['A', 'B', ...all('W'), 'mine'])
  expect(course.compiledVideos).toEqual([])
  expect(course.compiledVideoItemIdPool).toEqual(poolOf('W'))
  // Removing the section also has to clear the notes of W, whose items went with it.
  removeSection(course, course.sections![0]!)
  expect(course).toMatchObject({ sections: [{ sectionId: 's2', order: 0 }], compiledVideoItemIdPool: {} })
})

it('copies sections and groups without parts, ids and keys of the original', () => {
  list.push({ _class: LmsItemGroup, id: 'G', items: compiledVideo('X') })
  Object.assign(course.compiledVideoItemIdPool!, poolOf('X'))
  const copy = copyOfSection(course, course.sections![0]!)
  const entries = copy.contentItems!
  const group = entries.at(-1) as LmsItemGroup
  expect(entries.map(({ _class }) => _class)).toEqual([
    LmsHtmlContentItem,
    LmsVideoItem,
    LmsHtmlContentItem,
    LmsVideoItem,
    ClickContinueAttendanceCourseItem,
    LmsItemGroup,
  ])
  expect(group.items).toHaveLength(1)
  const text = JSON.stringify([copy, copyOfEntry(course, list[1]!)])
  // Matches whole quoted strings only, so a new id that merely contains such a letter does no
  // harm. The checkpoint key "q" must not be carried over either.
  expect(text).not.toMatch(/"(s1|A|B|V|W|X|G|q|mine)"/)
  expect(entries.every(({ id, _id }) => id && id === _id)).toBe(true)
})

it('gives a record without an item a new one: before its parts, or at its place', () => {
  const record = (key: string, slotOrder: number) => ({
    compiledVideoLogicalKey: key,
    sectionId: 's1',
    slotOrder,
    attendanceIntervalSec: 600,
    videoRef: { _id: 'film', durationInMilliseconds: 1_500_000 },
  })
  // Takes out V alone and leaves its parts, which then mark the place for the new item, whatever
  // its slotOrder of 9 says.
  list.splice(1, 1)
  // N has no parts and goes by its order; "lost" names a section that doesn't exist and must not
  // produce an item.
  course.compiledVideos = [record('V', 9), record('N', 9), { ...record('lost', 0), sectionId: 's9' }]
  refreshAllAuthoringRowsInCourse(course)
  // The second refresh must find the items made by the first and add nothing.
  refreshAllAuthoringRowsInCourse(course)
  // Order 9 is amid the parts of W.
  expect(ids()).toEqual(['A', ...all('V'), 'B', ...all('W'), 'N', 'mine'])
})

it('saves what the author wants of a video, whatever its older record says', () => {
  const video = list[1] as LmsVideoItem
  course.compiledVideos = [
    { compiledVideoLogicalKey: 'V', sectionId: 's1', attendanceIntervalSec: 600, gateSpecs: [quiz, null] },
    { compiledVideoLogicalKey: 'W', sectionId: 's1', attendanceIntervalSec: 600, gateSpecs: [quiz, null] },
  ]
  // At 900 seconds, a film of 1500 has a single inner boundary, so the two specs [quiz, null]
  // shrink to [quiz].
  video.attendanceIntervalSec = 900
  video.description = 'Watch closely'
  const other = list.find(({ id }) => id === 'W') as LmsVideoItem
  // Without an interval W has no attendance checks, so its record, parts, key and notes all have
  // to go.
  other.attendanceIntervalSec = null
  prepareCompiledVideosForPersistence(course)
  expect(course.compiledVideos).toMatchObject([
    { attendanceIntervalSec: 900, gateSpecs: [quiz], description: 'Watch closely', slotOrder: 1 },
  ])
  expect(video).toMatchObject({ attendanceIntervalSec: 900, attendanceGateSpecs: [quiz] })
  // The other one is a plain video again.
  expect(ids()).toEqual(['A', ...all('V'), 'B', 'W', 'mine'])
  expect(other.compiledVideoLogicalKey).toBeUndefined()
  expect(course.compiledVideoItemIdPool).toEqual(poolOf('V'))
})

it('edits a record together with its item', () => {
  const [, section] = course.sections!
  const record = createCompiledVideo(course, section!, null, 0)
  refreshAllAuthoringRowsInCourse(course)
  // 700 seconds at intervals of 300 have inner boundaries at 300 and 600, hence the two gate specs
  // expected below.
  Object.assign(record, {
    videoRef: { _id: 'film', durationInMilliseconds: 700_000 },
    attendanceIntervalSec: 300,
  })
  // Has to come before saving, where the values of the item win over those of an older record.
  writeCompiledVideoToItem(course, record)
  duplicateCompiledVideo(course, record)
  prepareCompiledVideosForPersistence(course)
  const entries = section!.contentItems!
  expect(entries).toMatchObject([{ attendanceIntervalSec: 300 }, { attendanceIntervalSec: 300 }])
  expect((entries[0] as LmsVideoItem).attendanceGateSpecs).toHaveLength(2)
  // Only the first video and its record go; the duplicate has a key of its own and stays.
  removeCompiledVideoFromCourse(course, course.compiledVideos![0]!)
  expect([entries.length, course.compiledVideos!.length]).toEqual([1, 1])
})
