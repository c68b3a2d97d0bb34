/*
 * Checks in which order a course is played, by turning its frames into one short line of text and
 * comparing that with the expected line. The courses are plain literals made with small builders,
 * so a case shows its whole input. Two further tests look at the texts of an introduction and at
 * the choice between a video and its compiled segments.
 */
import { expect, test } from 'vitest'
import {
  LmsImageSlideItem,
  LmsItemGroup,
  LmsPdfRangeItem,
  LmsVideoItem,
  type LmsContentItem,
  type LmsCourse,
} from '../course/lmsItemModel'
import { getFlattenedItems, getPlaybackFrames } from './frames'

const slide = (id: string): LmsContentItem => ({ _class: LmsImageSlideItem, id })
const group = (title: string, ...items: LmsContentItem[]): LmsContentItem => ({
  _class: LmsItemGroup,
  title,
  items,
})

/** One word a frame: titles of introductions in brackets, ids of items, with the slot of a page. */
const played = (course: LmsCourse) =>
  getPlaybackFrames(course)
    .map((frame) => {
      if (frame.kind === 'courseIntro') return '[course]'
      if (frame.kind === 'sectionIntro') return `[${frame.sectionTitle}]`
      if (frame.kind === 'groupIntro') return `[${frame.groupTitle}]`
      // Compared with null and not by truth, because slot 0 is a real page and has to be printed
      // as `/0`.
      return `${frame.item.id}${frame.pdfSlot == null ? '' : `/${frame.pdfSlot}`}`
    })
    .join(' ')

const pdf: LmsContentItem = { _class: LmsPdfRangeItem, id: 'pdf', pdfPageIndices: [4, 2] }
/**
 * Has no `_class`, which the type forbids, hence the cast. It has to vanish from the order without
 * disturbing its neighbours.
 */
const unknown = { id: 'lost' } as unknown as LmsContentItem

test.each<[string, LmsCourse, string]>([
  ['only a description', { description: 'About' }, '[course]'],
  ['a blank description, a section without items', { description: ' ', sections: [{ title: 'A' }] }, ''],
  [
    'sections by their order, items by their place',
    {
      sections: [
        { title: 'B', order: 1, contentItems: [slide('b')] },
        { title: 'A', order: 0, contentItems: [{ ...slide('a2'), order: 5 }, unknown, slide('a1')] },
      ],
    },
    '[A] a2 a1 [B] b',
  ],
  ['each chosen page of a PDF', { sections: [{ contentItems: [pdf] }] }, '[] pdf/0 pdf/1'],
  [
    'a group again after the one within it',
    {
      sections: [
        { title: 'A', contentItems: [group('G', group('H', slide('h')), slide('g1')), slide('a')] },
        {
          title: 'B',
          introFrameHiddenFromTrainee: true,
          contentItems: [group('I', slide('i1'), group('J', slide('j')), slide('i2'))],
        },
      ],
    },
    '[A] [H] h [G] g1 a [I] i1 [J] j [I] i2',
  ],
  [
    "the server's list when the sections are empty",
    { description: 'About', sections: [], flattenedCourseItems: [slide('a') as never, null] },
    '[course] a',
  ],
])('plays %s', (_, course, frames) => expect(played(course)).toBe(frames))

test('introductions leave out what trainees are not to see', () => {
  const section = {
    title: ' A ',
    description: 'For authors',
    descriptionHiddenFromTrainee: true,
    traineeDirections: ' Read ',
    contentItems: [slide('a')],
  }
  // Without a course description there is no course introduction, so the section's own is frame 0.
  expect(getPlaybackFrames({ sections: [section] })[0]).toMatchObject({
    sectionTitle: 'A',
    sectionDescription: '',
    sectionTraineeDirections: 'Read',
    sectionOrder: 0,
  })
})

test('the segments of a compiled video are played in its place', () => {
  const authored: LmsContentItem = {
    _class: LmsVideoItem,
    id: 'whole',
    attendanceIntervalSec: 300,
    compiledVideoLogicalKey: 'K',
  }
  // Shares interval and key with the whole video, so apart from the id only `segmentStartSec`
  // tells the two apart.
  const segment: LmsContentItem = { ...authored, id: 'part', segmentStartSec: 0 }
  const course = { sections: [{ contentItems: [authored, segment] }] }
  const idsWith = (compiledVideoItemIdPool: Record<string, string>) =>
    getFlattenedItems({ ...course, compiledVideoItemIdPool }).map(({ id }) => id)
  expect(idsWith({ 'range:K:0': 'part' })).toEqual(['part'])
  // `K2` begins with `K`, so this fails if keys are compared without the colon after them.
  expect(idsWith({ 'range:K2:0': 'other' })).toEqual(['whole', 'part'])
})
