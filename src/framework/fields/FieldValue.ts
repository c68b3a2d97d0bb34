import { type FunctionalComponent, h } from 'vue'
import { isHtml } from '@/ui/html'
import type { Cell } from '../renderers/rendererKind'

/** What a reader sees of a value: markup of a renderer as it is, everything else as text. */
export const FieldValue: FunctionalComponent<{ cell: Cell }> = ({ cell }) =>
  h('div', {
    class: 'form-field__value',
    [isHtml(cell) ? 'innerHTML' : 'textContent']: String(cell ?? ''),
  })
FieldValue.props = ['cell']
