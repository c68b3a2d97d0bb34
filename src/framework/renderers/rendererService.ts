import { isHtml, textOf } from '@/ui/html'
import { builtInKinds } from './builtInKinds'
import type { Binding, CellRenderer, RendererKind } from './rendererKind'

export type { Binding, Cell, CellRenderer, RendererKind, RenderType } from './rendererKind'

/**
 * The names of the kinds that features add:
 * `declare module '@/framework/renderers/rendererService' { interface FeatureKinds { INCIDENT: true } }`
 */
export interface FeatureKinds {}

export type KindName = keyof typeof builtInKinds | keyof FeatureKinds

const kinds = new Map(Object.entries(builtInKinds) as [string, RendererKind][])

export const rendererService = {
  /** Modules use `renderers`. A kind replaces a built-in one of the same name. */
  register(given: Record<string, RendererKind<never, never>>): void {
    for (const [name, kind] of Object.entries(given)) kinds.set(name, kind as RendererKind)
  },

  has: (kind: string): kind is KindName => kinds.has(kind),

  /** A renderer of its own for each column. */
  Renderer(kind: string, binding: Binding = {}): CellRenderer {
    const render = kinds.get(kind)
    if (!render) throw new Error(`No renderer kind is named "${kind}"`)
    const bound = { ...binding, kind }
    return (value, type, row = {}) => {
      const cell = render(value, type, row, bound)
      return type !== 'display' && isHtml(cell) ? textOf(cell) : cell
    }
  },
}
