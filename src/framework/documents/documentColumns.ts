/*
 * Builds the columns of a document table together with the functions that fill their cells. A cell
 * function is called with the purpose of the value, and the ones written out here add their own
 * markup only for `display`. The documents come in as a function, so the conditions of the
 * optional columns look at the current list whenever they are asked.
 */
import { deviceDetectorService } from '@/core/deviceDetector'
import { isOver } from '@/core/days'
import { dayFormat } from '@/framework/formats'
import { nameIn } from '@/framework/renderers/lookups'
import { actionLink, emptyCell, status } from '@/framework/renderers/markup'
import { type Cell, rendererService, type RenderType } from '@/framework/renderers/rendererService'
import { column, type ValueColumn } from '@/framework/table/columns'
import { html } from '@/ui/html'
import { t } from '@/ui/translate'
import type { StoredDocument } from './documents'

const showFile = rendererService.Renderer('RESOURCE_LAZY')

/** Pictures are told apart by their names, too. */
function fileCell(id: string, type: RenderType, document: StoredDocument): Cell {
  // Anything but a picture on display is left entirely to the file renderer.
  const file = showFile(id, type, document)
  if (type !== 'display' || !document.image) return file
  const name = actionLink('show-document-modal', { param: id }, html`${document.name}`)
  return html`<span class="document-picture">${file}${name}</span>`
}

const showDay = rendererService.Renderer('SORTDAY')
/**
 * `||` is needed here: a date of 0 means that there is none, and `??` would pass it on as a day.
 */
const dateCell = (date: number | undefined, type: RenderType, document: StoredDocument): Cell =>
  showDay(date || undefined, type, document)

/**
 * The order of the checks matters. Sorting gets the raw number, even when it is missing; next, a
 * missing date becomes an empty cell; only then is there a date to format. Uses other than display
 * get the bare text, without the phone's title or the mark for a date that is over.
 */
function expiryCell(date: number | null | undefined, type: RenderType): Cell {
  if (type === 'sort') return date
  if (!date) return type === 'display' ? '' : emptyCell(type)
  const text = dayFormat(date)
  if (type !== 'display') return text
  // A phone shows it without the column's title.
  const shown = deviceDetectorService.isPhone ? `${t('DOCUMENT.MAX_EFFECTIVE_DATE')} ${text}` : text
  return isOver(date) ? status('error', shown) : shown
}

const categoryName = (category: StoredDocument['resourceCategoryRef']): Cell =>
  nameIn('documentCategories', category) ?? ''

/** Nothing is gained by a column without a value. */
export function documentColumns(
  documents: () => readonly StoredDocument[] | undefined,
): ValueColumn<StoredDocument>[] {
  // One document with a value is enough to show the column. While the list is undefined, the
  // column stays away.
  const some = (field: 'description' | 'expiryDate') => () =>
    !!documents()?.some((document) => document[field])
  return [
    column('DOCUMENT.NAME', '_id', fileCell, { card: 'title' }),
    column('DOCUMENT.DESCRIPTION', 'description', 'STRING', { card: 'text', when: some('description') }),
    column('DOCUMENT.TYPE', 'resourceCategoryRef', categoryName, { card: 'text' }),
    column('DOCUMENT.DATE_ARRANGEMENT', 'documentDate', dateCell, { card: 'end', order: 'desc' }),
    column('DOCUMENT.MAX_EFFECTIVE_DATE', 'expiryDate', expiryCell, {
      card: 'start',
      when: some('expiryDate'),
    }),
  ]
}
