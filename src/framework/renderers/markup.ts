import { plainNumber } from '@/core/i18n/numberFormat'
import { isRefused } from '@/framework/router/guards'
import { html, type Html, textOf } from '@/ui/html'
import { t } from '@/ui/translate'
import type { Cell, RenderType } from './rendererKind'
import './cells.css'

/** In place of a value that isn't there. */
export function emptyCell(type: RenderType): Cell {
  const text = t('UNDEFINED')
  return type === 'display' ? html`<span class="quiet">${text}</span>` : text
}

/** What a reader sees of a cell. */
export const cellText = (cell: Cell): string => (typeof cell === 'number' ? plainNumber(cell) : textOf(cell))

/** Each on a line of its own. */
export const lines = <Item>(items: readonly Item[], show: (item: Item) => Cell): Html =>
  html`${items.map((item, index) => html`${index > 0 && html`<br />`}${show(item)}`)}`

export type Tone = 'success' | 'info' | 'warning' | 'error'

/** A state: a coloured dot and plain words. */
export const status = (tone: Tone, text: string): Html => html`<i class="cell-dot text-${tone}"></i>${text}`

/** A state beside something else, where its words show on pointing only. */
export const statusDot = (tone: Tone, text: string): Html =>
  html`<i class="cell-dot text-${tone}" role="img" aria-label="${text}" title="${text}"></i>`

/** An address within the page: a text that can stand there as it is, or its parts, which may hold anything. */
export type Address = string | readonly string[]

export interface LinkOptions {
  /** Without one there is only the name. */
  address?: Address
  name?: string
  uniqueName?: string
  /** A longer name is cut. */
  maxLength?: number
  archived?: boolean
}

const pathOf = (address: Address): string =>
  typeof address === 'string' ? address : address.map(encodeURIComponent).join('/')

let isWhole = false

/** Reads cells for a file, which has the whole of what the screen cuts short. */
export function readWhole<Result>(read: () => Result): Result {
  isWhole = true
  try {
    return read()
  } finally {
    isWhole = false
  }
}

/** How much a cell shows of something that may be long. */
export const atMost = (limit: number): number => (isWhole ? Infinity : limit)

export const shortened = (text: string, maxLength = Infinity): string =>
  text.length > atMost(maxLength) ? `${text.slice(0, maxLength)}...` : text

/** A link to a record, as it stands in cells; plain text for whoever may not open its page. */
export function createLink({ address, name = '', uniqueName, maxLength, archived }: LinkOptions): Html {
  const content = html`${uniqueName && html`<span class="quiet">${uniqueName}</span> `}${shortened(name, maxLength)}`
  if (!address) return html`<span data-action="link-click">${content}</span>`
  const mark = archived && html` <span class="quiet">(${t('FORMS.ARCHIVED')})</span>`
  const path = pathOf(address)
  if (isRefused(path)) return html`${content}${mark}`
  return html`<a href="#/${path}" data-action="link-click">${content}</a>${mark}`
}

/** A link that runs an action of `cellActions` with these data; what is missing is left out. */
export function actionLink(action: string, data: Record<string, string | undefined>, content: Html): Html {
  const attributes = Object.entries({ action, ...data }).map(
    ([name, value]) => value && html` data-${name}="${value}"`,
  )
  return html`<button type="button" class="cell-action" ${attributes}>${content}</button>`
}
