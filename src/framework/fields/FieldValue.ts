import { type FunctionalComponent, h } from 'vue'
import { isHtml } from '@/ui/html'
import { cellText, emptyCell } from '../renderers/markup'
import type { Cell } from '../renderers/rendererKind'

/** A field's value while it is viewed: a renderer's markup as it is, a dash for nothing, the rest as text. */
export const FieldValue: FunctionalComponent<{ cell: Cell }> = ({ cell }) => {
  const content = isHtml(cell) ? String(cell) : cellText(cell)
  if (!content.trim() || content === String(emptyCell('display')))
    return h('div', { key: 'empty', class: 'form-field__value quiet' }, '—')
  return h('div', { class: 'form-field__value', [isHtml(cell) ? 'innerHTML' : 'textContent']: content })
}
FieldValue.props = ['cell']
