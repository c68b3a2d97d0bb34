import type { ModuleCondition, RightCondition } from '../conditions'

/** What the functions of a menu entry can read. A record is there only while one of its pages is open. */
export interface MenuContext {
  user: {
    account: { _id: string }
    menuStyle: 'Package' | 'Cartridge'
    managingEntities: { _id: string; _class?: string }[]
  }
  state: { params: Record<string, unknown>; includes(name: string): boolean }
  isPhone: boolean
  company?: {
    _id?: string
    name?: string
    hasJobs(): boolean
    hasContractScope(id: string): boolean
    hasConceptContracted(id: string): boolean
  }
  employee?: { _id?: string }
  selectedUser?: { name?: string; account?: { active?: boolean } }
  drug?: { _id?: string }
}

/** The events that the built-in entries emit. */
export interface BuiltInMenuEvents {
  'agenda-show': undefined
  medula: undefined
  DeactivateUser: undefined
  DeleteCompany: undefined
  NewDocument: undefined
  ReactivateUser: undefined
  UserTasksReassign: undefined
}

/** An entry of the side menu. Features write it as `MenuItem`, which knows their events and records too. */
export interface MenuEntry<Context = MenuContext, Event = keyof BuiltInMenuEvents> {
  /** A text's key, or a function that gives the text itself. */
  label?: string | ((context: Context) => string | undefined)
  /** The values for the placeholders of the label's text. */
  translateValues?: (context: Context) => Record<string, unknown>
  /** How other entries name it as their parent or neighbour. Defaults to the label as "menu-general-tasks". */
  id?: string
  /** The name of the state that it opens. */
  sref?: string
  /** The parameters of that state. A page that misses its company or employee asks the user for one. */
  params?: (context: Context) => Record<string, unknown>
  /** An address to open in place of a state. */
  href?: (context: Context) => string | undefined
  /** Emitted by a click on an entry without a state. */
  event?: Event
  /** What the state's page does once it is open; see `onAction`. */
  action?: Event
  icon?: string
  /** "section" makes a top-level branch a heading with its entries below. */
  class?: string
  module?: ModuleCondition
  permission?: RightCondition | null
  visible?: (context: Context) => boolean | undefined
  /** Marks the entry on further pages than its own. */
  active?: (context: Context) => boolean | undefined
  /** Leads to a part of a page that another entry stands for, and is never marked. */
  isPartOfPage?: boolean
  /** The branch is expanded from the start. */
  open?: boolean
  subItems?: MenuEntry<Context, Event>[]
  /** Offered by the header's search only. */
  hiddenOnMenu?: boolean
  /** Stays without a connection, wherever it leads. */
  offlineAllowed?: boolean
  /** Preferred position among its siblings; 0 comes first. */
  index?: number
  /** Defaults to "menu-item-" and the state's name. */
  testId?: string
  target?: string
  group?: string
}
