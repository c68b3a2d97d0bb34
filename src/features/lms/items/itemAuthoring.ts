import { computed, nextTick, shallowRef } from 'vue'
import { confirm, inform } from '@/ui/dialogs/dialogs'
import { t } from '@/ui/translate'
import { dropOutdatedParts, removeEntry } from '../authoring/compiledVideoRecords'
import { refreshAuthoringRowsForSlot } from '../authoring/compiledVideoRows'
import {
  type AuthoringPlace,
  findFirstIncompleteItem,
  resolveIncompleteMessageKey,
} from '../authoring/completion'
import { visibleEntriesOf } from '../authoring/courseLists'
import {
  type LmsContentItem,
  type LmsCourse,
  type LmsCourseItem,
  type LmsCourseSection,
  type LmsItemGroup,
  lmsItemIdOf,
} from '../course/lmsItemModel'
import { workingStateOf } from '../course/workingState'

export interface ItemAuthoringRequest extends AuthoringPlace {
  item: LmsContentItem
}

/** The item in the dialog, and where it stands now. */
export interface ItemAuthoringContext extends AuthoringPlace {
  item: LmsCourseItem
  itemList: LmsContentItem[]
  /** What the names of its fields begin with. */
  namePrefix: string
  displayNumber: string
  isFirst: boolean
  isLast: boolean
}

interface Options {
  course(): LmsCourse
  /** Unfolds where an item stands. */
  reveal?(section: LmsCourseSection, group: LmsItemGroup | null): void
}

/** Of its row's element on the page. */
export const rowIdOf = (item: LmsContentItem): string => `lms-item-${lmsItemIdOf(item)}`

const listOf = ({ section, groupSlot }: AuthoringPlace): LmsContentItem[] =>
  (groupSlot ? groupSlot.items : section.contentItems) ?? []

function unfold(section: LmsCourseSection, group: LmsItemGroup | null): void {
  for (const place of [section, group]) if (place) workingStateOf(place).collapsed = false
}

/** The one item of a course whose fields are open, and when another may take its place. */
export function useItemAuthoring({ course, reveal = unfold }: Options) {
  const shown = shallowRef<AuthoringPlace & { id: string }>()
  /** The dialog says so. */
  const isFormValid = shallowRef(true)
  let isAsking = false

  const rowsOf = (list: LmsContentItem[]) =>
    visibleEntriesOf(course(), list).entries.map(({ entry }) => entry)

  const context = computed((): ItemAuthoringContext | null => {
    if (!shown.value) return null
    const { section, groupSlot, id } = shown.value
    const itemList = listOf(shown.value)
    const index = itemList.findIndex((item) => lmsItemIdOf(item) === id)
    const sectionIndex = course().sections?.indexOf(section) ?? -1
    const slotIndex = groupSlot ? (section.contentItems?.indexOf(groupSlot) ?? -1) : index
    // It has been removed, or the course was read anew.
    if (index < 0 || sectionIndex < 0 || slotIndex < 0) return null
    const item = itemList[index] as LmsCourseItem
    const rows = rowsOf(itemList)
    const inGroup = groupSlot ? [index] : []
    return {
      section,
      groupSlot,
      item,
      itemList,
      namePrefix: [groupSlot ? 'gItem' : 'sItem', sectionIndex, slotIndex, ...inGroup].join(''),
      // As its row is numbered, without what the server has made of videos before it.
      displayNumber: [
        sectionIndex,
        ...(groupSlot ? [rowsOf(section.contentItems ?? []).indexOf(groupSlot)] : []),
        rows.indexOf(item),
      ]
        .map((position) => position + 1)
        .join('.'),
      isFirst: rows[0] === item,
      isLast: rows.at(-1) === item,
    }
  })

  const isOpen = (item: LmsContentItem) => !!context.value && shown.value?.id === lmsItemIdOf(item)
  const messageKey = () => resolveIncompleteMessageKey(context.value?.item)
  const isBlocked = () => !!context.value && (!!messageKey() || !isFormValid.value)
  const reason = () => t(messageKey() ?? 'LMS_COURSE.ITEM_AUTHORING_INCOMPLETE_GENERIC')

  const refreshRows = ({ section, groupSlot }: AuthoringPlace) =>
    refreshAuthoringRowsForSlot(course(), groupSlot ?? section)

  function clear(): void {
    const closed = context.value
    shown.value = undefined
    if (!closed) return
    dropOutdatedParts(course(), closed.itemList, closed.item)
    // A video has attendance checks now, or none any more.
    refreshRows(closed)
  }

  function show({ section, groupSlot, item }: ItemAuthoringRequest): void {
    const id = lmsItemIdOf(item)
    if (!id) return
    clear()
    shown.value = { section, groupSlot, id }
  }

  async function confirmDiscardIncompleteItem(open: ItemAuthoringContext): Promise<void> {
    if (isAsking) return
    isAsking = true
    const isDiscarded = await confirm({
      title: t('LMS_COURSE.ITEM_AUTHORING_DISCARD_CONFIRM_TITLE'),
      message: t('LMS_COURSE.ITEM_AUTHORING_DISCARD_CONFIRM_MESSAGE', { detail: reason() }),
      cancelLabel: t('LMS_COURSE.ITEM_AUTHORING_DISCARD_CONFIRM_KEEP'),
      cancelStyle: 'primary',
      confirmLabel: t('LMS_COURSE.ITEM_AUTHORING_DISCARD_CONFIRM_REMOVE'),
      confirmStyle: 'danger',
    }).finally(() => (isAsking = false))
    // The page may have closed the dialog meanwhile.
    if (!isDiscarded || !isOpen(open.item)) return
    removeEntry(course(), open.itemList, open.item)
    shown.value = undefined
    refreshRows(open)
  }

  /** Leaves the item as it is, if it is complete. */
  async function close(): Promise<void> {
    // A field takes over what was typed when it is left.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    await nextTick()
    if (!context.value) return
    if (isBlocked()) await confirmDiscardIncompleteItem(context.value)
    else clear()
  }

  return {
    context,
    isFormValid,
    isOpen,
    show,
    clear,
    close,

    /** Puts another record in the place of the open item, which has its id. */
    replace(item: LmsCourseItem): void {
      const open = context.value
      if (!open) return
      open.itemList.splice(open.itemList.indexOf(open.item), 1, item)
      refreshRows(open)
    },

    /** The edit button of a row; it closes the item that it has opened. */
    async open(request: ItemAuthoringRequest): Promise<void> {
      if (isOpen(request.item)) return close()
      if (isBlocked()) return inform({ message: reason() })
      show(request)
    },

    async openNextIncompleteItem(): Promise<void> {
      const found = findFirstIncompleteItem(course())
      if (!found) return
      reveal(found.section, found.groupSlot)
      await nextTick()
      // At once: the page behind an open dialog stands still.
      document.getElementById(rowIdOf(found.item))?.scrollIntoView({ block: 'center' })
      show(found)
    },
  }
}

export type ItemAuthoring = ReturnType<typeof useItemAuthoring>
