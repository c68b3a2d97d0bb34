import type { ModuleCondition } from '../conditions'
import type { RightId } from '../rights'

export type StatContext = 'DASHBOARD' | 'COMPANY'

/** What a tile's figure counts. */
export interface CountPath {
  /** The counted thing and a scope, such as "EMPLOYEE/AUTHORIZED". */
  address: string
  /** Only what concerns the user. */
  addRelatedUser?: boolean
  /** Only the period that is chosen on the page. */
  includeDurationScope?: boolean
}

/** What the shown company must have. */
export interface CompanyCondition {
  contractScope?: string
  contractedConcept?: string
}

/** A tile: one figure on the dashboard or on a company's page, with a link to the records it counts. */
export interface StatDef {
  /** Translation key of the title. */
  name: string
  /** Needed when another tile has the same name. */
  statKey?: string
  /** The page that shows it. */
  context: StatContext
  module?: ModuleCondition
  visible?: boolean | CompanyCondition
  /** Each right that the user must hold, or with `condition` false must lack. */
  permissions?: { name: RightId; condition: boolean }[]
  /** The list behind the figure. */
  state?: { name: string; params?: Record<string, unknown> }
  /** A part of a whole is a "ratio"; an "interval" has no tile. */
  type?: 'count' | 'ratio' | 'interval'
  /** Translation key of the remark beside the figure. */
  description?: string
  countPath?: CountPath
  /** Places this tile after another, given by its `name` or `statKey`. */
  beforeStat?: string
  /** Translation key of what a click does. */
  linkname?: string
  hideLinkName?: boolean
  icon?: string
  /** Definitions name a colour; the tiles themselves keep colours for what needs attention. */
  class?: StatColour
  testId?: string

  /** For a figure that is taken from entered metrics: the metric's name. */
  countId?: string
  fromInputtedMetric?: boolean
  /** Of a company's values only the latest counts. */
  onlyLast?: boolean
  /** Of a company's values only those of the previous month count. */
  onlyLastValueOfPreviousMonth?: boolean
}

export type StatColour =
  | 'dblue'
  | 'blue'
  | 'lblue'
  | 'green'
  | 'dgreen'
  | 'yellow'
  | 'orange'
  | 'dorange'
  | 'red'
  | 'gray'
