/*
 * Holds the state and the actions of the sections editor and provides them to the components
 * below. An action finds the list behind a place, changes the course through the structure and
 * authoring helpers, then refreshes the derived video rows of the owners concerned, and may open
 * what it made. Either a section or group is open through openId, or an item through the item
 * authoring; opening one closes the other. Call start before editing, as it prepares the structure
 * that the other actions work on.
 */
import { inject, type InjectionKey, nextTick, provide, shallowRef, watch } from 'vue'
import { inform } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { removeEntry, removeSection } from '../authoring/compiledVideoRecords'
import { refreshAllAuthoringRowsInCourse, refreshAuthoringRowsForSlot } from '../authoring/compiledVideoRows'
import type { AuthoringPlace } from '../authoring/completion'
import { contentListsOf, moveEntry, moveEntryInList, visibleEntriesOf } from '../authoring/courseLists'
import {
  isLmsItemGroup,
  lmsItemIdOf,
  LmsPdfRangeItem,
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseSection,
  type LmsItemClass,
} from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'
import { useItemAuthoring } from '../items/itemAuthoring'
import { entryName } from './names'
import { isPdfBackedGroup, splitPdfRangeItem } from './pdfGroups'
import {
  addItem,
  addMixedGroup,
  addSection,
  type ContentOwner,
  contentsOf,
  duplicateEntry,
  duplicateSection,
  moveSection,
  ownerOf,
  prepareStructure,
} from './structure'

/**
 * Forms are matched by id rather than by object. An owner without an id gives null, which isOpen
 * doesn't take for open.
 */
const idOf = (owner: ContentOwner) => (isLmsItemGroup(owner) ? lmsItemIdOf(owner) : (owner.sectionId ?? null))

/** An entry of another list. */
export interface MovableEntry {
  number: string
  name: string
  /** To the end of this one. */
  move(): void
}

/** A moved row takes the focus away from the button that moved it, or leaves that disabled. */
async function keepingFocus(change: () => void): Promise<void> {
  // Has to be read before the change, since moving the row can take the focus away.
  const button = document.activeElement
  change()
  await nextTick()
  if (!(button instanceof HTMLButtonElement)) return
  const others = button.parentElement?.querySelectorAll<HTMLElement>('button:not(:disabled)')
  // Disabled is looked at after nextTick, once the new order is rendered. A button that reached
  // the end of the list hands the focus to the last enabled one beside it.
  const target = button.disabled ? [...(others ?? [])].at(-1) : button
  target?.focus()
}

/** What the author of a course does with its sections, groups and items. At most one of them is open. */
export function useSectionsEditor(course: () => LmsCourse) {
  /** The section or group whose fields are open. */
  const openId = shallowRef<string | null>(null)
  /** What is being dragged. */
  const dragged = shallowRef<LmsContentItem | null>(null)
  const authoring = useItemAuthoring({ course })
  // Showing an item closes the open section or group. The check for a context is needed because
  // open() clears the item and then sets openId; a cleared context must leave that new id alone.
  watch(authoring.context, (context) => context && (openId.value = null))

  function open(owner: ContentOwner | undefined): void {
    if (!owner) return
    if (authoring.context.value) authoring.clear()
    openId.value = idOf(owner)
    workingStateOf(owner).collapsed = false
  }

  // Counts visible entries from zero, as the read-only table does before it adds one.
  const positionOf = (entry: LmsContentItem, list: LmsContentItem[]) =>
    visibleEntriesOf(course(), list).entries.findIndex((one) => one.entry === entry)

  const refresh = (...places: AuthoringPlace[]) => {
    for (const place of places) {
      refreshAuthoringRowsForSlot(course(), ownerOf(place))
      // A change inside a group also concerns the section around it, so both are refreshed.
      if (place.groupSlot) refreshAuthoringRowsForSlot(course(), place.section)
    }
  }

  const editor = {
    authoring,
    dragged,
    isOpen: (owner: ContentOwner) => !!openId.value && openId.value === idOf(owner),

    toggle(owner: ContentOwner): void {
      if (editor.isOpen(owner)) openId.value = null
      else open(owner)
    },

    /** Closes everything, and settles the course as it is now. */
    start(): void {
      openId.value = null
      if (authoring.context.value) authoring.clear()
      // The structure is prepared first, so that the rows are refreshed on lists and ids that
      // already exist.
      prepareStructure(course())
      refreshAllAuthoringRowsInCourse(course())
    },

    addSection: () => open(addSection(course())),
    duplicateSection: (section: LmsCourseSection) => open(duplicateSection(course(), section)),

    removeSection(section: LmsCourseSection): void {
      removeSection(course(), section)
      refreshAllAuthoringRowsInCourse(course())
    },

    /** To a place among the sections. */
    moveSection: (section: LmsCourseSection, index: number) =>
      keepingFocus(() => void moveSection(course(), section, index)),

    addItem(place: AuthoringPlace, itemClass: LmsItemClass): void {
      const item = addItem(course(), ownerOf(place), itemClass)
      // Unfolds the section and, where there is one, the group, so that the new item isn't left
      // inside a collapsed parent.
      for (const owner of [place.section, place.groupSlot]) if (owner) workingStateOf(owner).collapsed = false
      refresh(place)
      authoring.show({ ...place, item })
    },

    addMixedGroup(section: LmsCourseSection): void {
      const group = addMixedGroup(course(), section)
      workingStateOf(section).collapsed = false
      refresh({ section, groupSlot: null })
      open(group)
    },

    duplicate(place: AuthoringPlace, entry: LmsContentItem): void {
      // There is no copy if the entry isn't in this list; then nothing opens.
      const copy = duplicateEntry(course(), contentsOf(ownerOf(place)), entry)
      refresh(place)
      if (isLmsItemGroup(copy)) open(copy)
      else if (copy) authoring.show({ ...place, item: copy })
    },

    remove(place: AuthoringPlace, entry: LmsContentItem): void {
      // Asked while the entry is still in the course; the form is cleared once the entry is gone.
      const isShown = authoring.isOpen(entry)
      removeEntry(course(), contentsOf(ownerOf(place)), entry)
      refresh(place)
      if (isShown) authoring.clear()
    },

    /** One place up or down. */
    move: (place: AuthoringPlace, entry: LmsContentItem, direction: -1 | 1) =>
      keepingFocus(() => {
        moveEntryInList(course(), contentsOf(ownerOf(place)), entry, direction)
        refresh(place)
      }),

    /** Groups hold no groups, and only a group made from a PDF holds pages of one. */
    accepts: ({ groupSlot }: AuthoringPlace, entry: LmsContentItem): boolean =>
      !groupSlot ||
      (!isLmsItemGroup(entry) && (entry._class !== LmsPdfRangeItem || isPdfBackedGroup(groupSlot))),

    /** To a place in the same or another list. */
    drop(entry: LmsContentItem, from: AuthoringPlace, to: AuthoringPlace, index: number): void {
      // Both lists are found before anything moves. They may be the same one, when an entry is
      // dropped elsewhere in its own list.
      const [source, target] = [from, to].map((place) => contentsOf(ownerOf(place)))
      moveEntry(course(), entry, { from: source!, to: target!, index })
      refresh(from, to)
    },

    movableTo(place: AuthoringPlace): MovableEntry[] {
      const target = contentsOf(ownerOf(place))
      return contentListsOf(course()).flatMap(({ section, group, list }) => {
        if (list === target) return []
        const from = { section, groupSlot: group }
        // Zero-based positions of the section and, if any, the group; one is added to each when
        // they are joined. The first item of a group at 2.1 has [1, 0] above it and index 0, which
        // gives 2.1.1.
        const above = [(course().sections ?? []).indexOf(section)]
        if (group) above.push(positionOf(group, contentsOf(section)))
        return visibleEntriesOf(course(), list).entries.flatMap(({ entry }, index) =>
          entry !== place.groupSlot && editor.accepts(place, entry)
            ? {
                number: [...above, index].map((position) => position + 1).join('.'),
                name: entryName(entry),
                // Runs later, when the author picks the entry. Going through drop refreshes the
                // list it leaves as well as the one it joins.
                move: () => editor.drop(entry, from, place, Infinity),
              }
            : [],
        )
      })
    },

    async split(place: AuthoringPlace, item: LmsPdfRangeItem): Promise<void> {
      const isSplit = splitPdfRangeItem(course(), contentsOf(ownerOf(place)), item)
      refresh(place)
      if (!isSplit) await inform({ message: t('LMS_COURSE.PDF_SELECTION_FIRST_PAGE_ONLY') })
    },
  }
  provide(editorKey, editor)
  return editor
}

export type SectionsEditor = ReturnType<typeof useSectionsEditor>
/**
 * Stands below the function that provides it, which works because the key is read when that
 * function is called, after the module has been evaluated.
 */
const editorKey: InjectionKey<SectionsEditor> = Symbol('sections editor')

/** For the parts of the sections editor. */
export const useEditor = (): SectionsEditor => inject(editorKey)!
