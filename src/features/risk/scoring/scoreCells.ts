/*
 * Renders a scoring as a table cell: its band's text for filtering, a coloured status for display,
 * or a number for sorting. Text and style both come from the effective score.
 */
import { status, type Tone } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererKind'
import {
  type AlertClass,
  alertClasses,
  kestraLevel,
  riskDefinitionFromRiskScoring,
  riskScoringDisplayService,
} from './bands'
import { effectiveScore, methodOf, type RiskScoring } from './riskScoring'

export const tones: Record<AlertClass, Tone> = {
  'alert-d-success': 'success',
  'alert-primary': 'info',
  'alert-success': 'success',
  'alert-warning': 'warning',
  'alert-m-danger': 'error',
  'alert-danger': 'error',
}

/** The band of a scoring. Ordered by gravity first, since one list may mix methods with unlike scales. */
export const riskBandCell: RendererKind<RiskScoring | undefined> = (scoring, type) => {
  const text = riskDefinitionFromRiskScoring(scoring)
  if (type === 'filter') return text
  const score = effectiveScore(scoring)
  // The id is passed on because `getRiskAlertClass` gives no style for most class names.
  const method = methodOf(scoring?._class)
  const style = text ? riskScoringDisplayService.getRiskAlertClass(method, score) : undefined
  if (type === 'display') return style ? status(tones[style], text) : text
  // Scorings without a band sort below the others.
  if (!style) return 0
  // The style's rank counts in millions: Fine-Kinney 42 gives 3000042, below Kestra '5D' with
  // 4000003.
  return alertClasses.indexOf(style) * 1e6 + (method === 'KESTRA' ? kestraLevel(score) : Number(score))
}
