import type { EntityQuery } from './entityQuery'

export type { EntityQuery }

/** What records keep of another one, in fields named `...Ref` and `...Refs`. */
export interface EntityReference {
  /** A type code such as "COMPANY", a class of the server or its alias such as ".Zone". */
  type?: string
  _id: string
  name?: string
  aliasName?: string
  parentId?: string
  /** The tenant. */
  ownerId?: string
  /** The second line in list pickers. */
  chooseWithListDescription?: string
  uniqueName?: string
  internalUniqueName?: string
}

/** The fields that most records have; a record type extends it with its own. */
export interface TulanRecord {
  /** Missing until a new record is saved. */
  _id?: string
  _class?: string
  name?: string
  uniqueName?: string
  internalUniqueName?: string
  /** The tenant. */
  ownerId?: string
  companyRef?: EntityReference
  companyRefs?: EntityReference[]
  createdByRef?: EntityReference
  creationDate?: number
  /** The records that this one was made from. */
  stemmingEntityRefs?: EntityReference[]
  archived?: boolean
}

/** A query that also says which companies it is about. */
export interface ReportQuery {
  entityQuery?: EntityQuery
  companyQuery?: EntityQuery
  reportConfig?: unknown
}

export interface QueryAnswer<Kind> {
  list: Kind[]
  /** In the answers of report queries. */
  report?: unknown
}

/** What became of a delete. */
export interface DeleteResult {
  removed?: boolean
  /** Why the record is still there: "Forbidden", or "ApprovalNeeded" when the user may ask for the deletion. */
  resolution?: string
  /** Any one of them may approve. */
  approversWithOr?: EntityReference[]
  /** The user has asked one of them. */
  isRequested?: boolean
}

/** An entry of a reference list. */
export interface ReferenceItem {
  _id: string
  name: string
  /** The heading that it stands under in its list. */
  groupName?: string
}

export interface Country extends ReferenceItem {
  alphabeticCode?: string
  englishName?: string
}

export interface Province extends ReferenceItem {
  countryCode?: string
  hcCode?: string
  /** Its districts. */
  children?: ReferenceItem[]
}

/** What a service contract is about; screens ask for the concepts. */
export interface JobContractScope extends ReferenceItem {
  /** Ids of the roles that can serve it, the default one first. */
  supportedManagingRoles?: string[]
  relatedConcepts?: string[]
}

/** A category of documents. */
export interface ResourceCategory extends ReferenceItem {
  /** "PERSON", "EQUIPMENT" or another. */
  categoryScope?: string
  expirable?: boolean
  expiresInMonths?: number
  isSensitiveHealthData?: boolean
}
