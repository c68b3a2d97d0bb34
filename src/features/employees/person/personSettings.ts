import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { NamedEntry } from '@/framework/fields/picker/entries'

type Place = EntityReference | TulanRecord

/**
 * Who may be chosen. Either the host gives the list, or the kinds of people that are searched; the value is
 * the chosen entry of the list, or a reference whose type tells the kind.
 */
export interface PersonSettings {
  /** The record that the person belongs to; users of its tenant are offered. */
  entity?: { ownerId?: string } | null
  /** The value is a list; an empty one when nobody is chosen. */
  multiple?: boolean
  /** The page goes on with the choice: leaving the field makes none. */
  leadsOn?: boolean

  selectFromList?: readonly NamedEntry[] | null
  /** The property whose text groups the entries of the list. */
  groupBy?: string

  /** Type "EMPLOYEE". */
  allowEmployeeSelection?: boolean
  /** Type "MANAGING_USER". */
  allowUserSelection?: boolean
  /** Type "THIRD_PARTY_PERSON"; a new one can be made on the spot. */
  allowThirdPartySelection?: boolean
  /** Type `outSourceClass`; written by hand, as there are no records of them. */
  allowOutSourceSelection?: boolean
  /** Type `subcontractorEmployeeClass`; `company` is their firm. */
  allowSubcontractorEmployeeSelection?: boolean
  /** Type "MANAGING_USER", as they sign in too. */
  allowSubcontractorUserSelection?: boolean
  /** Somebody who is an employee and a user is offered once: in the group that comes first. */
  mergeEmployeeAndUsers?: boolean
  /** Keys of the groups that come first, such as "SEARCH.GROUP.USER". */
  personSelectGroupOrder?: readonly string[]

  company?: Place | null
  /** For records that span several companies. */
  companies?: readonly Place[] | null
  /** People of all companies are offered, whatever company is given. */
  excludeCompanyIdForQuery?: boolean
  /** `company` is the firm of a subcontractor. */
  overrideCompanyRef?: boolean
  includeArchiveds?: boolean
}
