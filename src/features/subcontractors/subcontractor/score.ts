import { status, type Tone } from '@/framework/renderers/markup'
import type { RendererKind } from '@/framework/renderers/rendererKind'

const bands: { from: number; to: number; tone: Tone }[] = [
  { from: 0, to: 59, tone: 'error' },
  { from: 60, to: 79, tone: 'warning' },
  { from: 80, to: Infinity, tone: 'success' },
]

/** How good a firm is, of 100; nothing is said of a value between two bands. */
export const firmScore: RendererKind<number | null | undefined> = (score, type) => {
  if (type === 'sort') return score ?? -1
  if (typeof score !== 'number') return ''
  const band = bands.find(({ from, to }) => score >= from && score <= to)
  return type === 'display' && band ? status(band.tone, String(score)) : score
}
