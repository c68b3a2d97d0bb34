import type { AppEvents } from '@/ui/events'

/** Events without a payload: all that an entry can announce. */
export type MenuEvent = {
  [Name in keyof AppEvents]: AppEvents[Name] extends undefined ? Name : never
}[keyof AppEvents]

/**
 * An entry as a feature writes it. Conditions, parameters and evaluated labels are expressions over
 * the names of `menuScope`.
 */
export interface MenuItem {
  /** A text's key; "export.company.name" and the like show what they name. */
  label?: string
  /** The label's text is an expression itself. */
  labelAsScript?: boolean
  /** Expression for the values in the label's text. */
  translateValues?: string
  /** By which others name it as their parent or neighbour; made from the label when missing. */
  id?: string
  /** A state, with parameters as in "company.main({companyId: export.company._id})". */
  sref?: string
  /** Expression for an address to open in place of a state. */
  href?: string
  /** Announced by a click on an entry without a state. */
  event?: MenuEvent
  /** What the state's page does once it is open. */
  action?: MenuEvent
  /** All that a click does. */
  customOnClick?: (item: MenuItem) => void
  icon?: string
  /** "section" makes a top-level branch a heading with its entries below. */
  class?: string
  /** Module expression, as "safety && !pharma". */
  module?: string
  /** Right expression. */
  permission?: string | null
  visible?: string
  active?: string
  /** A branch that shows its entries from the start. */
  open?: boolean
  subItems?: MenuItem[]
  /** Offered by the header's search only. */
  hiddenOnMenu?: boolean
  /** Stays without a connection, wherever it leads. */
  offlineAllowed?: boolean
  /** Wished position among its siblings; 0 comes first. */
  index?: number
  testId?: string
  target?: string
  group?: string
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
  /** No feature has its page. */
  readonly isMissing: boolean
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
export function idForm(text = ''): string {
  const known = idForms.get(text)
  if (known !== undefined) return known
  const form = text.trim().toLowerCase().replaceAll('.', '-').replace(/['"]/g, '')
  idForms.set(text, form)
  return form
}

export const idOf = ({ id, label, sref, event }: MenuItem): string =>
  id ?? (idForm(label) || sref || event || '')
