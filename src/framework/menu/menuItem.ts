import type { BuiltInMenuEvents, MenuContext, MenuEntry } from '@/catalog/menu/menuEntry'
import type { PageContext } from '@/core/context'
import type { SessionUser } from '@/core/session/sessionUser'
import type { AppEvents } from '@/ui/events'

declare module '@/ui/events' {
  interface AppEvents extends BuiltInMenuEvents {}
}

/** Events without a payload: all that an entry can announce. */
export type MenuEvent = {
  [Name in keyof AppEvents]: AppEvents[Name] extends undefined ? Name : never
}[keyof AppEvents]

/** What the functions of an entry can read: the user, the state and the records of the open pages. */
export type MenuScope = Omit<MenuContext, 'user' | keyof PageContext> &
  Partial<PageContext> & { user: SessionUser }

/**
 * An entry of the side menu as a feature writes it.
 * @example
 * { label: 'COMPANY.AUDIT', ...companyPage('company.audit'), visible: ({ company }) => company?.hasJobs() }
 */
export interface MenuItem extends MenuEntry<MenuScope, MenuEvent> {
  subItems?: MenuItem[]
  /** Replaces what a click does. */
  customOnClick?: (item: MenuItem) => void
  /** Added by `setCustomItems`. */
  temp?: boolean
}

export interface MenuItemView {
  readonly label: string
  /** Missing when the entry leads nowhere. */
  readonly href?: string
  readonly testId?: string
  /** Leads to the page that is shown. */
  readonly isActive: boolean
}

/** An entry that the user may see. */
export interface ShownItem extends MenuItem {
  /** Ids from the top down, unique in both trees. */
  readonly key: string
  readonly subItems?: ShownItem[]
  readonly resolved: MenuItemView
  readonly onClick: () => void
}

export interface MenuTree {
  readonly items: ShownItem[]
  /** Hidden entries, then the shown ones, each before its children. */
  readonly itemsList: ShownItem[]
  readonly toggle: () => void
}

const idForms = new Map<string, string>()

/** "MENU.GENERAL.TASKS" is "menu-general-tasks". */
export function idForm(text: MenuItem['label']): string {
  if (typeof text !== 'string') return ''
  const known = idForms.get(text)
  if (known !== undefined) return known
  const form = text.trim().toLowerCase().replaceAll('.', '-').replace(/['"]/g, '')
  idForms.set(text, form)
  return form
}

export const idOf = ({ id, label, sref, event }: MenuItem): string =>
  id ?? (idForm(label) || sref || event || '')
