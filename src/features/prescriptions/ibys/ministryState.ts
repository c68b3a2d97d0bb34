/*
 * Turns the state of a report into a coloured, translated label for lists.
 */
import { status, type Tone } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererService'
import { codeText, t } from '@/ui/translate'

/**
 * A state needs an entry here to be shown by its own text; SENT_PARTIALLY has none.
 */
const tones: Partial<Record<string, Tone>> = {
  NOT_SENT: 'info',
  NOT_APPLICABLE: 'warning',
  COULD_NOT_REACH_MINISTERY_SERVER: 'warning',
  STEP1_INPROGRESS: 'warning',
  STEP1_SUCCESSFUL: 'success',
  STEP1_PARTIAL: 'error',
  STEP1_ERROR: 'error',
  STEP2_INPROGRESS: 'warning',
  STEP2_SUCCESSFUL: 'success',
  STEP2_PARTIAL: 'error',
  STEP2_ERROR: 'error',
  SENT_SUCCESSFUL: 'success',
  SENT_ERROR: 'error',
}

/** What became of a report to the ministry, as lists show it. */
export const ministryState: RendererKind<string> = (state) => {
  // Without a tone, as for an empty state, the label joins the texts for undefined and not
  // applicable.
  const tone = tones[state]
  return tone
    ? status(tone, codeText(`IBYS.STATE.${state}`))
    : status('warning', `${t('UNDEFINED')}/${t('IBYS.STATE.NOT_APPLICABLE')}`)
}
