import type { LazyComponent } from '@/framework/router/stateDef'

declare module '@/framework/router/stateDef' {
  interface StateData {
    /** Says what a page will be for, until it is there. */
    coming?: string
  }
}

export const coming: LazyComponent = () => import('./ComingPage.vue')
