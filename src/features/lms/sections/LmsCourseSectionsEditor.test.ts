/*
 * Mounts the editor of a course's sections in a real document and works it as a user would, by the
 * names of buttons, menu entries and fields. The editor changes the reactive course that it is
 * given, so the tests read the results from that object as well as from the screen. A test server
 * answers the two requests for trainings and remembers their paths. Course, cache and seen
 * requests are set anew before each test.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { reactive } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { clearCache } from '@/core/http/myrest'
import { testServer } from '@/core/http/testServer'
import { useRealTexts } from '@/ui/testTexts'
import { vuetify } from '@/ui/theme/vuetify'
import { texts } from '@/ui/translate'
import {
  ClickContinueAttendanceCourseItem,
  type LmsContentItem,
  type LmsCourse,
  LmsItemGroup,
  LmsPdfRangeItem,
} from '../course/lmsItemModel'
// Loads with the first item that is opened, which would take its time here.
import '../items/ItemForm.vue'
import LmsCourseSectionsEditor from './LmsCourseSectionsEditor.vue'

// Vuetify's overlays listen to the visual viewport, which the DOM of a test may lack.
vi.stubGlobal('visualViewport', new EventTarget())
enableAutoUnmount(afterEach)

const offered = { _id: 's1', name: 'Fire safety' }
const archived = { _id: 's2', name: 'First aid of old' }
/**
 * The first section refers to s2, which is missing from the offered trainings and found only by
 * the other request.
 */
const server = testServer(({ path }) => ({
  body: path.endsWith('training-specs') ? [offered] : { list: [archived] },
}))

const click = (id: string): LmsContentItem => ({
  _class: ClickContinueAttendanceCourseItem,
  id,
  _id: id,
  presentWithinSec: 60,
})

let course: LmsCourse
beforeEach(async () => {
  await useRealTexts('en')
  clearCache()
  server.seen.length = 0
  course = reactive({
    _id: 'course',
    sections: [
      {
        sectionId: 'one',
        title: 'One',
        contributingSpecRef: { _id: 's2' },
        contentItems: [click('a'), click('b'), { _class: LmsPdfRangeItem, id: 'pdf', pdfPageIndices: [0] }],
      },
      {
        sectionId: 'two',
        title: 'Two',
        contentItems: [{ _class: LmsItemGroup, id: 'g', title: 'Group', items: [click('c')] }],
      },
    ],
  })
})

async function show(beingEdited = true) {
  const view = mount(LmsCourseSectionsEditor, {
    attachTo: document.body,
    props: { course, beingEdited },
    global: { plugins: [vuetify, texts] },
  })
  await flushPromises()
  // Looks through the whole document, because menus and dialogs are rendered outside the view. A
  // label for screen readers comes before the visible text.
  const button = (name: string) =>
    [...document.querySelectorAll<HTMLButtonElement>('button')].find(
      (one) => (one.getAttribute('aria-label') ?? one.textContent)?.trim() === name,
    )
  const press = async (name: string) => {
    button(name)!.click()
    await flushPromises()
  }
  const choose = async (title: string) => {
    const items = [...document.querySelectorAll<HTMLElement>('.v-overlay .v-list-item')]
    items.find(({ textContent }) => textContent?.trim() === title)!.click()
    await flushPromises()
  }
  const field = (name: string) => document.querySelector<HTMLInputElement>(`[name="${name}"]`)
  return { view, button, press, choose, field }
}
const idsIn = (index: number) => course.sections![index]!.contentItems!.map(({ id }) => id)

it('shows one section or group open at a time, and nothing after the course was edited', async () => {
  const { view, press, field } = await show()
  await press('Edit: 1 One')
  expect(field('sectionTitle0')!.value).toBe('One')
  // Names on the screen count from 1, those of fields from 0: "2.1" is section 1, item 0, hence
  // groupTitle10. Opening the group closes the section.
  await press('Edit: 2.1 Group')
  expect(field('sectionTitle0')).toBeNull()
  expect(field('groupTitle10')!.value).toBe('Group')
  await view.setProps({ beingEdited: false })
  await view.setProps({ beingEdited: true })
  expect(field('groupTitle10')).toBeNull()
})

it('a typed number of pages counts once it is whole', async () => {
  const pdf: LmsContentItem = { _class: LmsPdfRangeItem, id: 'pdf', pdfPageIndices: [0] }
  course.sections![1]!.contentItems = [{ _class: LmsItemGroup, id: 'g', title: 'Group', items: [pdf] }]
  const { press, field } = await show()
  await press('Edit: 2.1 Group')
  const input = field('groupPages10')!
  input.focus()
  // Types 25 as two inputs. The 2 on the way must not disturb the field or stay as the result:
  // after the blur the PDF has 25 pages.
  for (const typed of ['2', '25']) {
    input.value = typed
    input.dispatchEvent(new Event('input'))
    await flushPromises()
  }
  input.blur()
  const [group] = course.sections![1]!.contentItems as LmsItemGroup[]
  expect((group!.items![0] as LmsPdfRangeItem).pdfPageIndices).toHaveLength(25)
})

it('names a training that is no longer offered', async () => {
  const { view } = await show(false)
  expect(view.text()).toContain('First aid of old')
  // The path is cut down to what follows the common prefix. The list is exact, so a repeated
  // request would show.
  expect(server.seen.map(({ path }) => path.replace(/^.*tulan\//, ''))).toEqual([
    'training/training-specs',
    'custom-training-spec/query',
  ])
})

it('moves by buttons, and keeps the focus on them', async () => {
  const { button, press } = await show()
  expect(button('Move up: 1 One')!.disabled).toBe(true)
  expect(button('Move down: 2 Two')!.disabled).toBe(true)
  // A click from a script doesn't move the focus, so it is set first.
  button('Move up: 2 Two')!.focus()
  await press('Move up: 2 Two')
  expect(course.sections!.map(({ title }) => title)).toEqual(['Two', 'One'])
  // Two now stands first, where its button for moving up is disabled and can't hold the focus. It
  // goes to the one for moving down.
  expect(document.activeElement).toBe(button('Move down: 1 Two'))
})

it('puts an item of one list into another without a mouse, where it may stand', async () => {
  const { press, choose } = await show()
  await press('More to add: 2.1 Group')
  await choose('Move here from elsewhere')
  const offers = [...document.querySelectorAll('.v-overlay .v-list-item')].map(({ textContent }) =>
    textContent?.trim(),
  )
  // Entries that begin with a digit are the items that can be moved here. The PDF at 1.3 and the
  // group's own item aren't among them.
  expect(offers.filter((offer) => /^\d/.test(offer!))).toEqual([
    '1.1 Attendance check: press to continue',
    '1.2 Attendance check: press to continue',
  ])
  await choose('1.1 Attendance check: press to continue')
  expect(idsIn(0)).toEqual(['b', 'pdf'])
  // The item that was moved goes behind those already there.
  expect((course.sections![1]!.contentItems![0] as LmsItemGroup).items!.map(({ id }) => id)).toEqual([
    'c',
    'a',
  ])
})

it('folds everything, and unfolds where something is added', async () => {
  const { view, press, button, field } = await show()
  await press('Collapse all')
  expect(view.findAll('.lms-content-rows')).toHaveLength(0)
  await press('Add section')
  // The new section is the third, so its title field has index 2, and the first item added to it
  // below is 3.1.
  expect(document.activeElement).toBe(field('sectionTitle2'))
  await press('Expand all')
  await press('Add video: 3')
  expect(document.querySelector('[role="dialog"]')!.textContent).toContain('3.1')
  expect(button('Done')).toBeDefined()
})

it('shows the contents of sections and groups that a save has answered with', async () => {
  const { view } = await show()
  // The copy has equal contents but new objects, so whatever the editor remembers by object no
  // longer matches.
  course.sections = JSON.parse(JSON.stringify(course.sections)) as LmsCourse['sections']
  await flushPromises()
  expect(view.findAll('.lms-course-item-editor')).toHaveLength(4)
})
