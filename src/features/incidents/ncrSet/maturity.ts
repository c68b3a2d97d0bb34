/*
 * Turns a maturity into a table cell: coloured text for display, and the bare number otherwise, so
 * that 9 sorts before 10.
 */
import { showNumber } from '@/core/i18n/numberFormat'
import { status, type Tone } from '@/framework/renderers/markup'
import type { Cell, RenderType } from '@/framework/renderers/rendererKind'

/**
 * Both bounds belong to the outer tones: 30 is an error, 31 a warning, 100 a success.
 */
const toneOf = (percent: number): Tone => (percent <= 30 ? 'error' : percent >= 100 ? 'success' : 'warning')

export function maturityCell(given: number | null | undefined, type: RenderType): Cell {
  // A set without a maturity counts as 0, and so shows as an error.
  const percent = given ?? 0
  return type === 'display' ? status(toneOf(percent), `${showNumber(percent)}%`) : percent
}
