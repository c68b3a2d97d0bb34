import type { RichContent } from '../editor/blocks'
import type { Definitions, FieldType } from '../fieldKinds'

interface EditorSettings {
  /** The record that the document belongs to. */
  entity?: object
  /** For the blocks of features; `disableMetricSpecExtension` leaves out that of the metrics. */
  additionalParams?: Readonly<Record<string, unknown>>
  /** Shows the document filled in. */
  finalRender?: boolean
}

export interface RichKinds {
  editorJs: FieldType<RichContent, EditorSettings>
}

const EditorJs = () => import('../editor/EditorJs.vue')

export const richKinds: Definitions<RichKinds> = {
  editorJs: {
    input: EditorJs,
    props: (settings) => ({ ...settings, beingEdited: true }),
    display: EditorJs,
    isEmpty: (content) => !content?.blocks.length,
    width: 12,
  },
}
