/*
 * Mounts the components that show or hide their slot by right or module and takes each through
 * three states of `page`: undecided, signed in, and open without sign-in. The state changes after
 * mounting, so the components have to react to `page` and not just read it once.
 */
import { mount } from '@vue/test-utils'
import { nextTick } from 'vue'
import { afterEach, expect, it } from 'vitest'
import { page } from '@/core/page'
import ModuleShow from './ModuleShow.vue'
import PermissionHide from './PermissionHide.vue'
import PermissionShow from './PermissionShow.vue'
import { SessionUser } from '../sessionUser'

const signIn = () => {
  const user = new SessionUser({ _id: 'u1', account: { _id: 'u1' } })
  // A right may be listed as false: `ZONE_CREATE` has to count as not held.
  user.account.permissionsMap = { JOB_CREATE: true, ZONE_CREATE: false, MODULE_LMS: true }
  user.setManagingEntities([{ _id: 't1', activeModules: [{ module: { _id: 'LMS' } }] }], {})
  page.user = user
}

afterEach(() => {
  page.user = undefined
  page.allowsAnonymousSession = false
})

it.each([
  { component: PermissionShow, of: 'JOB_CREATE', user: true, nobody: false },
  { component: PermissionShow, of: 'ZONE_CREATE', user: false, nobody: false },
  { component: PermissionShow, of: { not: 'JOB_CREATE' }, user: false, nobody: true },
  { component: PermissionHide, of: 'JOB_CREATE', user: false, nobody: true },
  { component: PermissionHide, of: 'ZONE_CREATE', user: true, nobody: true },
  { component: ModuleShow, of: 'LMS', user: true, nobody: false },
  { component: ModuleShow, of: { not: 'LMS' }, user: false, nobody: true },
])(
  '$component.__name $of shows to the user: $user, without sign-in: $nobody',
  async ({ component, user, nobody, ...props }) => {
    const view = mount(component, { props: props as never, slots: { default: 'content' } })
    const isShown = () => view.text() === 'content'
    // Until a user is known or anonymous use is allowed nothing shows, not even a `not` condition
    // that holds without a user.
    expect(isShown()).toBe(false)
    signIn()
    await nextTick()
    expect(isShown()).toBe(user)
    // Both changes come before the tick, so the next render already sees the anonymous state.
    page.user = undefined
    page.allowsAnonymousSession = true
    await nextTick()
    expect(isShown()).toBe(nobody)
  },
)
