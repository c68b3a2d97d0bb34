import { inject, type InjectionKey, onBeforeUnmount, onMounted, provide, shallowReactive } from 'vue'

/** A section of a long page, as the index beside it names it. */
export interface IndexedSection {
  readonly title: string
  readonly count?: number
  readonly element: HTMLElement | null
  /** The user may see nothing of what is in it. */
  readonly isLeftOut?: boolean
}

const indexKey: InjectionKey<Set<IndexedSection>> = Symbol('page index')

export function providePageIndex(): ReadonlySet<IndexedSection> {
  const sections = shallowReactive(new Set<IndexedSection>())
  provide(indexKey, sections)
  return sections
}

export function useIndexedSection(section: IndexedSection): void {
  const sections = inject(indexKey, undefined)
  onMounted(() => sections?.add(section))
  onBeforeUnmount(() => sections?.delete(section))
}

/** In the order in which they stand on the page. */
export const inPageOrder = (sections: ReadonlySet<IndexedSection>): IndexedSection[] =>
  [...sections]
    .filter(({ isLeftOut }) => !isLeftOut)
    .toSorted((a, b) =>
      a.element &&
      b.element &&
      a.element.compareDocumentPosition(b.element) & Node.DOCUMENT_POSITION_PRECEDING
        ? 1
        : -1,
    )
