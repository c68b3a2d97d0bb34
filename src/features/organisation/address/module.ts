/*
 * Adds ADDRESS to the known renderer kinds and registers postalAddress as its renderer.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { postalAddress } from './postalAddress'

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    ADDRESS: true
  }
}

export default defineModule({ renderers: { ADDRESS: postalAddress } })
