import SortableList from 'sortablejs'
import { type Ref, onBeforeUnmount, watch } from 'vue'

/** A list whose entries are dragged by their handles. Lists of the same kind exchange them. */
export interface DragList<Entry> {
  kind: string
  /** In the order of the elements. */
  entries(): readonly Entry[]
  /** Where it says no, nothing can be dropped. */
  accepts?(entry: Entry): boolean
  /** While an entry of this list is dragged; nothing once it has been dropped. */
  onDragged?(entry: Entry | null): void
  /** An entry of this list now belongs at `index` of `target`, which may be this one. */
  onMoved(entry: Entry, target: DragList<Entry>, index: number): void
}

const lists = new WeakMap<HTMLElement, DragList<unknown>>()
const entryOfDragged = new WeakMap<HTMLElement, unknown>()

const indexIn = (element: HTMLElement) => [...(element.parentElement?.children ?? [])].indexOf(element)

/**
 * Lets the children of an element be dragged. Buttons have to do the same for those who can't.
 *
 * @example useDragList(useTemplateRef('rows'), { kind: 'rows', entries: () => rows, onMoved: (row, _list, index) => … })
 */
export function useDragList<Entry>(element: Readonly<Ref<HTMLElement | null>>, list: DragList<Entry>): void {
  let sortable: SortableList | undefined
  const release = () => {
    sortable?.destroy()
    sortable = undefined
  }

  watch(
    element,
    (root) => {
      release()
      if (!root) return
      lists.set(root, list as DragList<unknown>)
      let place: { entry: Entry | undefined; next: Node | null } | undefined
      sortable = SortableList.create(root, {
        handle: '.lms-drag-handle',
        animation: 120,
        emptyInsertThreshold: 16,
        ghostClass: 'lms-drag-place',
        group: {
          name: list.kind,
          put: (to, from, dragged) => {
            const target = lists.get(to.el)
            if (!target || target.kind !== lists.get(from.el)?.kind) return false
            return target.accepts?.(entryOfDragged.get(dragged)) ?? true
          },
        },
        onChoose() {
          // A finger, unlike the mouse, leaves the focus with a field. The browser would then move the page to that.
          if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
        },
        onStart({ item }) {
          place = { entry: list.entries()[indexIn(item)], next: item.nextSibling }
          entryOfDragged.set(item, place.entry)
          list.onDragged?.(place.entry ?? null)
        },
        onEnd({ item, to }) {
          list.onDragged?.(null)
          const index = indexIn(item)
          const isBack = to === root && item.nextSibling === place?.next
          // The page draws the new order itself, from the old one.
          root.insertBefore(item, place?.next ?? null)
          const target = lists.get(to) as DragList<Entry> | undefined
          if (!isBack && place?.entry && target) list.onMoved(place.entry, target, index)
        },
      })
    },
    { immediate: true, flush: 'post' },
  )
  onBeforeUnmount(release)
}
