import type { EntityReference } from '@/core/records/types'
import { codeText } from '@/ui/translate'
import { type Binding, type KindName, rendererService } from '../../renderers/rendererService'
import type { Definitions, FieldType } from '../fieldKinds'
import { type LabelFilter, labelOf } from '../inputs/choices'
import AlertField from '../AlertField.vue'
import { type Entry, titleOf } from '../picker/entries'

type Shown = string | number | boolean

export interface AlertSettings {
  alertType?: 'alert-danger' | 'alert-info' | 'alert-success' | 'alert-warning'
  /** A text or its key. */
  alertMessage?: string
  /** Adds a button that runs the function. */
  alertButtonLabel?: string
  buttonActionFunction?: () => void
}

/** Their value is only shown, whatever the page is doing. */
export interface ReadOnlyKinds {
  textReadOnly: FieldType<Shown>
  readOnly: FieldType<Shown, { filter?: LabelFilter }>
  /** The filter is the finished text. */
  readOnlyWithFilter: FieldType<unknown, { filter?: string | null }>
  /** The placeholder is what the key of the value's text begins with. */
  readOnlyWithPlaceholder: FieldType<string, { placeholder?: string }>
  multiTextReadOnly: FieldType<Entry[], { filter?: LabelFilter }>
  /** Links to the records; the full model is the record that refers to them. */
  entityRendererReadOnly: FieldType<EntityReference | EntityReference[], { fullModel?: object }>
  renderer: FieldType<unknown, { tulanRenderer: KindName; list?: Binding['list']; fullModel?: object }>
  alert: FieldType<unknown, AlertSettings>
}

const linkTo = rendererService.Renderer('ENTITY_RELATION')

export const readOnlyKinds: Definitions<ReadOnlyKinds> = {
  textReadOnly: {},
  readOnly: { show: (value, { filter }) => labelOf(value, filter) },
  readOnlyWithFilter: { show: (_value, { filter }) => filter, isEmpty: () => false },
  readOnlyWithPlaceholder: { show: (value, { placeholder }) => codeText(`${placeholder ?? ''}${value}`) },
  multiTextReadOnly: {
    show: (entries, settings) => entries.map((entry) => titleOf(entry, settings)).join('\n'),
  },
  entityRendererReadOnly: { show: (references, { fullModel }) => linkTo(references, 'display', fullModel) },
  renderer: {
    show: (value, { tulanRenderer, list, fullModel }) =>
      rendererService.Renderer(tulanRenderer, { list })(value, 'display', fullModel),
  },
  alert: { display: AlertField, isEmpty: () => false, width: 12 },
}
