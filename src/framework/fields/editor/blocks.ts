import type { InjectionKey } from 'vue'
import DOMPurify from 'dompurify'
import { newRecordId } from '@/core/recordId'

/** A paragraph, a heading, a list, or whatever a feature adds. */
export interface Block {
  id?: string
  type: string
  data: Record<string, unknown>
}

export interface RichContent {
  _class?: string
  blocks: Block[]
}

/** What the blocks of one document share. */
export interface BlockEditor {
  readonly blocks: readonly Block[]
  /** For a change that concerns several blocks; each writes its own data through its model. */
  write(blocks: Block[]): void
  readonly beingEdited: boolean
  /** The document is shown filled in for `additionalParams`. */
  readonly final: boolean
  readonly additionalParams: Readonly<Record<string, unknown>>
  readonly entity: object | undefined
}
export const blockEditorKey: InjectionKey<BlockEditor> = Symbol('block editor')

export const newBlock = (type: string, data: Block['data'] = {}): Block => ({ id: newRecordId(), type, data })

export const emptyContent = (): RichContent => ({
  _class: 'com.halvestor.model.content.editorjs.EditorJsRichContent',
  blocks: [],
})

/** Text with the little markup that it may have. */
export const cleanMarkup = (markup: unknown): string =>
  DOMPurify.sanitize(String(markup ?? ''), {
    ALLOWED_TAGS: ['b', 'strong', 'i', 'em', 'u', 'mark', 'code', 'a', 'br'],
    ALLOWED_ATTR: ['href', 'target', 'rel'],
    // The page acts on some of them.
    ALLOW_DATA_ATTR: false,
  })

/** What was typed or pasted into an element: browsers put each further line of it into a "div" of its own. */
export function writtenMarkup(element: Element): string {
  const copy = element.cloneNode(true) as Element
  for (const line of copy.querySelectorAll('div')) {
    if (line.previousSibling) line.before(document.createElement('br'))
    if (line.textContent) line.replaceWith(...line.childNodes)
    else line.remove()
  }
  return cleanMarkup(copy.innerHTML)
}

/** A point of a list with those below it; plain lists have texts only. */
interface Point {
  content?: string
  items?: ListItem[]
}
type ListItem = string | Point

const pointOf = (item: ListItem): Point => (typeof item === 'string' ? { content: item } : item)

/** Draws a list, and reads it back as its document keeps it. */
export function listEditor() {
  /** What else the document says of a point. */
  const known = new WeakMap<Element, Point>()

  function draw(list: Element, items: unknown): void {
    const points = ((items ?? []) as ListItem[]).map(pointOf)
    const elements = points.map((point) => {
      const element = document.createElement('li')
      element.innerHTML = cleanMarkup(point.content)
      known.set(element, point)
      if (point.items?.length) {
        const below = document.createElement(list.localName)
        draw(below, point.items)
        element.append(below)
      }
      return element
    })
    list.replaceChildren(...elements)
  }

  const isList = ({ localName }: Element) => /^[uo]l$/.test(localName)

  function readPoint(element: Element): Point {
    const text = element.cloneNode(true) as Element
    text.querySelectorAll('ul, ol').forEach((below) => below.remove())
    return {
      ...known.get(element),
      content: cleanMarkup(text.innerHTML),
      items: [...element.children].filter(isList).flatMap(readPoints),
    }
  }

  /** Whoever leaves the points below with Enter has them behind their point, no longer in it. */
  function readPoints(list: Element): Point[] {
    const points: Point[] = []
    for (const element of list.children) {
      const last = points.at(-1)
      if (!isList(element)) points.push(readPoint(element))
      else if (last) last.items!.push(...readPoints(element))
      else points.push(...readPoints(element))
    }
    return points
  }

  return {
    draw,
    read(list: Element, before: unknown): ListItem[] {
      const points = readPoints(list)
      const isPlain = !((before ?? []) as ListItem[]).some((item) => typeof item !== 'string')
      return isPlain && !points.some(({ items }) => items!.length)
        ? points.map(({ content }) => content!)
        : points
    },
  }
}
