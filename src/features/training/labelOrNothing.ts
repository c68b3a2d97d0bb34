import { labelService } from '@/framework/modules/labels'
import { emptyCell } from '@/framework/renderers/markup'
import type { RenderType } from '@/framework/renderers/rendererService'

/** A cell with the label of a coded value, which may also be a boolean. */
export const labelOrNothing = (labels: string) => (value: unknown, type: RenderType) =>
  value === undefined || value === null ? emptyCell(type) : labelService.label(labels, String(value))
