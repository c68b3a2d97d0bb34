import { computed, shallowReactive, shallowRef } from 'vue'
import { builtInTrees } from '@/catalog/menu'
import { offline } from '@/core/http/hooks'
import { page } from '@/core/page'
import { authService } from '@/core/session/authService'
import type { Preferences, SessionUser } from '@/core/session/sessionUser'
import { events } from '@/ui/events'
import { openBranchesOfPage, showsPage, toggleBranchItem } from './branches'
import { opensFor } from './destination'
import { follow, viewOf } from './itemView'
import type { MenuItem, MenuTree, ShownItem } from './menuItem'
import { evaluate } from './menuScope'
import { worksOffline } from './offlineRule'
import { arrange, type Placement, type TreeName } from './placement'

const placements = shallowReactive<Placement[]>([])
const trees = computed(() => arrange(builtInTrees, placements))
const rebuilds = shallowRef(0)

function append(tree: TreeName, item: MenuItem, parentPath?: string, after?: string): void {
  placements.push(item.hiddenOnMenu ? { tree: 'hidden', item } : { tree, item, parentPath, after })
}

function checkItem(user: SessionUser, { module, visible, permission }: MenuItem): boolean {
  if (module && !user.isModuleEnabled(module)) return false
  if (visible && !evaluate(visible)) return false
  return !permission || user.hasPermissions(permission)
}

function show(items: MenuItem[], user: SessionUser, parent: string): ShownItem[] {
  const isOffline = offline.isOffline()
  return items.flatMap((given) => {
    if ((isOffline && !worksOffline(given)) || !checkItem(user, given)) return []
    const key = `${parent}/${given.id}`
    const subItems = given.subItems && show(given.subItems, user, key)
    const isOpen = opensFor(user, given)
    if (!isOpen && !subItems?.length) return []
    // A branch stays for what is in it.
    const item = isOpen ? given : { ...given, sref: undefined }
    if (isOffline && !item.sref && subItems?.length === 0) return []
    const resolved = viewOf(item, parent.startsWith('main'))
    return { ...item, key, subItems, resolved, onClick: () => follow(item) }
  })
}

const shown = (tree: TreeName) =>
  computed(() => {
    void rebuilds.value
    return page.user && !page.suppressTopMenu ? show(trees.value[tree], page.user, tree) : []
  })
const main = shown('main')
const additional = shown('additional')
const hidden = shown('hidden')

const withChildren = (items: ShownItem[] = []): ShownItem[] =>
  items.flatMap((item) => [item, ...withChildren(item.subItems)])

const treeOf = (items: typeof main): MenuTree => ({
  get items() {
    return items.value
  },
  get itemsList() {
    return [...hidden.value, ...withChildren(items.value)]
  },
  toggle,
})
const mainTree = treeOf(main)
const additionalTree = treeOf(additional)

/** Opens or closes the sidebar, also for the user's next visit. */
async function toggle(): Promise<void> {
  if (page.suppressTopMenu) return
  page.sidebarClosed = !page.sidebarClosed
  const user = await authService.user.catch(() => undefined)
  if (!user) return
  const leaveMenu = (preferences?: Preferences): Preferences => ({
    ...preferences,
    uiPreferences: { ...preferences?.uiPreferences, sidebarClosed: page.sidebarClosed },
  })
  user.preferences = leaveMenu(user.preferences)
  if (!offline.isOffline()) await authService.updatePreferences(leaveMenu)
}

events.on('state-change-success', () => showsPage(main.value) || openBranchesOfPage(main.value))

/**
 * The entries of the side menu, which follow the user, the page and the connection by themselves.
 * @example
 * <sidebar-items :items="topMenuService.items" />
 */
export const topMenuService = {
  /** The side menu, once the user is known. */
  get topMenu(): Promise<MenuTree> {
    return page.suppressTopMenu ? Promise.resolve(mainTree) : authService.user.then(() => mainTree)
  },
  getAdditionalItems: () => additionalTree,
  get items(): ShownItem[] {
    return main.value
  },
  /** For the company or the user whose page is open. */
  get additionalItems(): ShownItem[] {
    return additional.value
  },

  /**
   * Adds an entry to the branch at `parentPath`, behind `after`; both name others by id or label.
   * `hiddenOnMenu` entries are found by the search only.
   */
  appendMenuItem: (item: MenuItem, parentPath?: string, after?: string): void =>
    append('main', item, parentPath, after),
  appendAdditionalMenuItem: (item: MenuItem, parentPath?: string, after?: string): void =>
    append('additional', item, parentPath, after),
  /** These and no other custom entries at the end of the side menu. */
  setCustomItems(items: MenuItem[]): void {
    const others = placements.filter(({ item }) => !item.temp)
    placements.splice(0, placements.length, ...others)
    for (const item of items) append('main', { ...item, temp: true })
  },

  checkItem,
  toggle,
  toggleBranchItem,
  /** For what the trees can't notice, such as a right that changed. */
  async rebuild(): Promise<MenuTree> {
    rebuilds.value++
    return this.topMenu
  },
}
