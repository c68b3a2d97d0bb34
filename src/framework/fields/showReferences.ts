import { type Cell, rendererService } from '../renderers/rendererService'

/**
 * Shows the value of a field that holds one reference or several as links.
 *
 * @example
 * fieldKinds: { zone: { input: () => import('./ZoneSelect.vue'), show: showReferences } }
 */
export const showReferences = (references: unknown): Cell =>
  rendererService.Renderer('ENTITY_RELATION')(references, 'display')
