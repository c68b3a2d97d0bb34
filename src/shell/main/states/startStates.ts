import { clearPageContext } from '@/core/context'
import { findHome, type Home } from '@/core/session/homeService'
import type { StateDef } from '@/framework/router/stateDef'
import BreadcrumbBar from '@/shell/breadcrumb/BreadcrumbBar.vue'
import AppHeader from '@/shell/frame/AppHeader.vue'
import SideMenu from '@/shell/frame/SideMenu.vue'
import RootContent from '../RootContent.vue'

declare module '@/framework/router/stateDef' {
  interface StateValues {
    /** Where the user's work begins. */
    defaultHome: Home
  }
}

export const startStates: StateDef[] = [
  {
    name: 'root',
    abstract: true,
    // Known as soon as the user is. What the first page can do without is read beside it.
    resolve: { defaultHome: findHome },
    views: { appheader: AppHeader, sidebar: SideMenu, breadcrumb: BreadcrumbBar, content: RootContent },
  },
  {
    name: 'home',
    parent: 'root',
    abstract: true,
    url: '/?profileCompletionState&durationScope',
    onEnter: clearPageContext,
  },
  // The address "/" itself; it leads on to the user's own home.
  { name: 'home.null', url: '' },
]
