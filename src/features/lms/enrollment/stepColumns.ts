import { column, type ValueColumn } from '@/framework/table/columns'
import { type Cell, type RenderType } from '@/framework/renderers/rendererKind'
import { status, type Tone } from '@/framework/renderers/markup'
import { html } from '@/ui/html'
import { codeText } from '@/ui/translate'
import type { StepFields } from './enrollment'

const orDash = (value: unknown) => (value ? String(value) : '—')

/** The text of a value of the server's, below `prefix`; with a dot in the colour of its state. */
export const stateText =
  (prefix: string, tones: Readonly<Record<string, Tone>> = {}) =>
  (value: string | undefined, type: RenderType): Cell => {
    if (!value) return '—'
    const text = codeText(`${prefix}.${value}`)
    const tone = tones[value]
    return tone && type === 'display' ? status(tone, text) : text
  }

/** Which step of the course a row is about. */
export const stepColumns = <Row extends StepFields>(): ValueColumn<Row>[] => [
  column<StepFields>('LMS_ENROLLMENT.PROGRESS_STEP_ORDER', 'stepPlaybackOrder', orDash, {
    numeric: true,
    width: '80px',
  }),
  column<StepFields>('LMS_ENROLLMENT.PROGRESS_STEP_TYPE', 'stepTypeLabel', orDash, { card: 'text' }),
  column<StepFields, string>(
    'LIST.GENERAL.NAME',
    'stepDisplayName',
    (name, type, { stepDescription }) =>
      type === 'display' && stepDescription
        ? html`${orDash(name)}
            <div class="quiet">${stepDescription}</div>`
        : orDash(name),
    { card: 'title' },
  ),
]
