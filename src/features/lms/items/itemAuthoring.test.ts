/*
 * Drives `useItemAuthoring` on a small reactive course, for the last test through the mounted
 * dialog as well. The tests open items by their place in the course, then check the derived
 * context, the lists of the course and the questions put to the author. The dialogs are spied on,
 * so a test decides the author's answer before it calls `close`.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { defineComponent, h, reactive } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import * as dialogs from '@/ui/dialogs/dialogs'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import {
  ClickContinueAttendanceCourseItem,
  type LmsContentItem,
  type LmsCourse,
  LmsItemGroup,
  LmsVideoItem,
  UserDataCompareUserAttendenceCheckpointCourseItem,
} from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import { estimateMinCourseSeconds } from '../playback/durations'
// Loads with the first item that is opened, which would take its time here.
import './ItemForm.vue'
import { type ItemAuthoring, useItemAuthoring } from './itemAuthoring'
import ItemAuthoringDialog from './ItemAuthoringDialog.vue'

vi.stubGlobal('visualViewport', new EventTarget())
// The last test attaches its dialog to `document.body`, where it would otherwise outlive the test.
enableAutoUnmount(afterEach)
const confirm = vi.spyOn(dialogs, 'confirm')
/**
 * Only cleared between tests, since a reset would drop the resolved value given here.
 */
const inform = vi.spyOn(dialogs, 'inform').mockResolvedValue()

const click = (id: string): LmsContentItem => ({
  _class: ClickContinueAttendanceCourseItem,
  id,
  _id: id,
  presentWithinSec: 45,
})
/**
 * Without a video the item is incomplete, which blocks leaving it.
 */
const emptyVideo = (id: string): LmsContentItem => ({ _class: LmsVideoItem, id, _id: id, videoRef: null })

let course: LmsCourse
let authoring: ItemAuthoring
beforeEach(async () => {
  await useRealTexts('en')
  confirm.mockReset()
  inform.mockClear()
  // Reactive, because the context is computed from the sections and must notice when they are
  // replaced or spliced.
  course = reactive({
    sections: [
      { sectionId: 'one', contentItems: [click('a'), click('b')] },
      {
        sectionId: 'two',
        contentItems: [click('c'), { _class: LmsItemGroup, id: 'g', items: [click('d'), emptyVideo('e')] }],
      },
    ],
  })
  // No `reveal` is passed, so the default one unfolds section and group by their working state.
  authoring = useItemAuthoring({ course: () => course })
})

/**
 * `place(1, 1)` is the group itself, `place(1, 1, 0)` its first item, 'd'.
 */
function place(sectionIndex: number, index: number, inGroup?: number) {
  const section = course.sections![sectionIndex]!
  const entry = section.contentItems![index]!
  return inGroup === undefined
    ? { section, groupSlot: null, item: entry }
    : { section, groupSlot: entry as LmsItemGroup, item: (entry as LmsItemGroup).items![inGroup]! }
}

const shownId = () => authoring.context.value?.item.id
const idsIn = (list: LmsContentItem[] | undefined) => list?.map(({ id }) => id)

it('a complete item gives way to another, and its own button closes it', async () => {
  await authoring.open(place(0, 0))
  // The number counts from one and the prefix from zero: section 0, row 0 gives '1.1' but
  // 'sItem00'.
  expect(authoring.context.value).toMatchObject({
    displayNumber: '1.1',
    namePrefix: 'sItem00',
    isFirst: true,
    isLast: false,
  })
  await authoring.open(place(1, 1, 0))
  expect(authoring.context.value).toMatchObject({ displayNumber: '2.2.1', namePrefix: 'gItem110' })
  // A second request for the open item goes to `close`, which asks nothing as the item is
  // complete.
  await authoring.open(place(1, 1, 0))
  expect(shownId()).toBeUndefined()
  expect(confirm).not.toHaveBeenCalled()
})

it('an item has the number of its row, and is gone once the course is read anew', () => {
  const { section } = place(0, 0)
  const video = { _class: LmsVideoItem, id: 'v', compiledVideoLogicalKey: 'v', attendanceIntervalSec: 300 }
  const parts = [0, 300].map((start) => ({
    _class: LmsVideoItem,
    id: `v${start}`,
    segmentStartSec: start,
    segmentEndSec: start + 300,
  }))
  section.contentItems!.unshift(video as LmsContentItem, ...(parts as LmsContentItem[]))
  // Marks the two parts as made from video 'v'. They stay in the list but are no rows: 'b' is at
  // index 4, yet among v, a and b it is the third, hence '1.3'.
  course.compiledVideoItemIdPool = { 'range:v:0': 'v0', 'range:v:1': 'v300' }
  authoring.show(place(0, 4))
  expect(authoring.context.value).toMatchObject({ displayNumber: '1.3', isFirst: false, isLast: true })

  // An item with id 'b' still exists, but its section is a new object. The context looks the
  // section up by identity, finds none and becomes null.
  course.sections = structuredClone([{ sectionId: 'one', contentItems: [click('b')] }])
  expect(shownId()).toBeUndefined()
})

it.each([
  ['without attendance checks', { attendanceIntervalSec: null }],
  ['another one', { videoRef: { _id: 'new', name: 'New', durationInMilliseconds: 600_000 } }],
])('the course takes no longer because of a video that is now %s', async (_change, changed) => {
  const videoRef = { _id: 'old', name: 'Old', durationInMilliseconds: 600_000 }
  const video = { _class: LmsVideoItem, id: 'v', videoRef, minViewDurationSec: 600 } as const
  const parts = [0, 300].map((start): LmsContentItem => ({
    _class: LmsVideoItem,
    id: `v${start}`,
    videoRef,
    segmentStartSec: start,
    segmentEndSec: start + 300,
  }))
  course.sections = [
    {
      sectionId: 'one',
      contentItems: [{ ...video, compiledVideoLogicalKey: 'v', attendanceIntervalSec: 300 }, ...parts],
    },
  ]
  course.compiledVideoItemIdPool = { 'range:v:0': 'v0', 'range:v:1': 'v300' }
  authoring.show(place(0, 0))
  // Closing without a change must keep the parts, so that their removal below is due to the change
  // alone.
  await authoring.close()
  expect(idsIn(course.sections[0]!.contentItems)).toEqual(['v', 'v0', 'v300'])

  authoring.show(place(0, 0))
  // The context holds the course's own record and no copy, so this edits the course; `close` then
  // drops the parts that no longer fit.
  Object.assign(authoring.context.value!.item, changed)
  await authoring.close()
  expect(idsIn(course.sections[0]!.contentItems)).toEqual(['v'])
  // 600,000 milliseconds are 600 seconds, counted once. Parts left behind, 300 seconds each, could
  // count on top of that.
  expect(estimateMinCourseSeconds(course)).toBe(600)
})

it('an incomplete item stays, or goes from the course', async () => {
  await authoring.openNextIncompleteItem()
  expect(shownId()).toBe('e')
  // The item stands in a group, which has to be unfolded for its row to be seen.
  expect(workingStateOf(course.sections![1]!.contentItems![1]!).collapsed).toBe(false)

  // Another item cannot take the place of an incomplete one: `open` only tells the reason and
  // leaves the context alone.
  await authoring.open(place(0, 0))
  expect(inform).toHaveBeenCalledWith({ message: 'Choose a video.' })
  expect(shownId()).toBe('e')

  confirm.mockResolvedValueOnce(false)
  await authoring.close()
  expect(confirm.mock.lastCall![0].message).toContain('Choose a video.')
  expect(shownId()).toBe('e')

  // Agreeing removes the item from its own list, here the group's, and its neighbour 'd' stays.
  confirm.mockResolvedValueOnce(true)
  await authoring.close()
  expect(shownId()).toBeUndefined()
  expect(idsIn((course.sections![1]!.contentItems![1] as LmsItemGroup).items)).toEqual(['d'])
})

it('the dialog changes the kind of a checkpoint in its place, and is done once every field is filled in', async () => {
  // Attached to the document because the test searches the whole of it, and an element outside it
  // cannot take the focus.
  mount(
    defineComponent(() => () => h(ItemAuthoringDialog, { authoring, course })),
    { attachTo: document.body, global: { plugins: [vuetify, texts] } },
  )
  authoring.show(place(0, 1))
  const labelled = (text: string) =>
    [...document.querySelectorAll('label')].find((label) => label.textContent?.trim() === text)
  // The form is loaded asynchronously, so its labels are not there at once.
  await vi.waitFor(() => expect(labelled('Personal detail')).toBeTruthy())
  const [, choice] = document.querySelectorAll<HTMLInputElement>('input[type=radio]')
  choice!.focus()
  labelled('Personal detail')!.click()
  await flushPromises()
  // With the arrow keys one goes on to the next kind from here.
  expect(document.activeElement).toBe(choice)
  // The new record takes over id and position, and by that id the dialog still finds its item
  // after the splice.
  expect(idsIn(course.sections![0]!.contentItems)).toEqual(['a', 'b'])
  expect(course.sections![0]!.contentItems![1]).toMatchObject({
    _class: UserDataCompareUserAttendenceCheckpointCourseItem,
    validationField: 'SURNAME',
    presentWithinSec: 60,
  })

  const done = () =>
    [...document.querySelectorAll('button')].find((button) => button.textContent?.trim() === 'Done')!
  expect(done().disabled).toBe(false)
  // `waitFor` tries again as long as its callback throws, so the check inside makes it wait for
  // the field.
  const minutes = await vi.waitFor(() => {
    const field = document.querySelector<HTMLInputElement>('input[name$="DataCompareMinutes"]')
    expect(field).toBeTruthy()
    return field!
  })
  const seconds = document.querySelector<HTMLInputElement>('input[name$="DataCompareSeconds"]')!
  // Setting `value` from a script fires no event, and without one the form would not learn of the
  // change.
  for (const input of [minutes, seconds]) {
    input.value = ''
    input.dispatchEvent(new Event('input'))
  }
  await vi.waitFor(() => expect(done().disabled).toBe(true))
  confirm.mockResolvedValueOnce(false)
  // An invalid form is enough for `close` to ask. If the record itself has no message to give, the
  // general one is used.
  await authoring.close()
  expect(confirm.mock.lastCall![0].message).toContain('Something is still missing.')
})
