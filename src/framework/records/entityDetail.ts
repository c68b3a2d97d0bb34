import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { SendTarget } from '@/core/uploads/uploads'
import type { StateParams } from '@/framework/router/router'
import type { FormField } from '../fields/form'

/** What the page, the dialog or the record around it hands to every record screen. */
export interface RecordScreenProps {
  isNew?: boolean
  /** Opens for editing at once. */
  beingEdited?: boolean
  /** Has just been created. */
  justSaved?: boolean
}

/** Fields that only some types of records have. */
export interface DetailRecord extends TulanRecord {
  state?: string
  /** Who submitted it: "EMPLOYEE" and "EMPLOYEE_USER" stand for the employees themselves. */
  origin?: string
  supervisingUserRef?: EntityReference
  archivementInfo?: { reason?: string }
}

interface Destination {
  state: string
  params?: StateParams
}

/** A state, which gets the record's id if its address has a place for one; or whatever the record says. */
export type RedirectTo<Kind> = string | ((record: Kind) => Destination | undefined)

/** Where the page goes. Without an entry it stays. */
export interface Redirects<Kind> {
  create?: RedirectTo<Kind>
  update?: RedirectTo<Kind>
  cancelNew?: RedirectTo<Kind>
  cancel?: RedirectTo<Kind>
  delete?: RedirectTo<Kind>
  /** To the new revision; the same page unless given. */
  revision?: RedirectTo<Kind>
  /** To the revision that counts again; the same page unless given. */
  rollback?: RedirectTo<Kind>
}

export type Authorization = 'AUTHORIZED' | 'MAY_REQUEST' | 'NOT_AUTHORIZED'

/** Right ids, and who else than those who hold them may change a record. */
export interface RecordRights<Kind> {
  modify?: string
  /** Over records of others. */
  modifyOthers?: string
  deleteOthers?: string
  /** False when nobody can be asked for permission to change it. */
  canRequestModification?: boolean
  canNonOwnerModifyEntity?(record: Kind): boolean
}

/** What may be made from a record. */
export type RelatedKind =
  | 'ncr'
  | 'preventive'
  | 'incentive'
  | 'inspection'
  | 'meeting'
  | 'risk'
  | 'actionItem'
  | 'workStop'

/** Something that is saved together with the record, in a request of its own. */
export interface SavePart<Kind> {
  /** The record itself has 0. Parts below come before it, the others after it. */
  order: number
  /** Names it when it could not be saved. */
  name: string
  save(record: Kind): unknown
  /** Whether it has more to save than was stored already; one that doesn't know it is stored once. */
  changed?(): boolean
}

interface Question {
  /** Keys of texts. */
  title: string
  message: string
}

export interface EntityDetailOptions<Kind extends TulanRecord> {
  /** Where the server keeps such records, as "healthcare/intervention". */
  address: string
  /** Is edited in place. */
  record: () => Kind
  props?: RecordScreenProps
  /** Fills in what the fields need to be bound to, whenever the record comes from elsewhere. */
  prepare?(record: Kind): void
  after?: Redirects<Kind>
  rights?: RecordRights<Kind>
  relatedRecords?: readonly RelatedKind[]
  /** Newest revision of the record. */
  latestRevision?: () => EntityReference | TulanRecord | undefined
  /** Other words for the questions about revisions. */
  questions?: { revision?: Question; rollback?: Question; noRollback?: Question }
  /** A change of a record that keeps a history need not be described. */
  allowEmptyHistoryDescription?: boolean
  /** Edit mode goes on after an update. */
  staysInEditMode?: boolean
  /** What was saved without a connection stays in the form, which otherwise is ready for the next record. */
  keepsQueuedEntry?: boolean
  /** Inside another record: is edited and saved together with it. */
  withHost?: Pick<SavePart<unknown>, 'order' | 'name'>

  /** What the files chosen in the form belong to beside the record. */
  uploadTarget?(saved: Kind): SendTarget
  /** For records that somebody has to approve. */
  decision?: { approve(): unknown; reject(): unknown }

  // Each is awaited. Those called "pre..." stop what follows when they reject.
  preEdit?(): unknown
  preSave?(): unknown
  postSave?(saved: Kind): unknown
  /** The form was emptied for the next record. */
  postReset?(): unknown
  postResurrect?(): unknown
  postCancel?(): unknown
  postDelete?(): unknown

  /** Puts the screen's own actions in place of the usual ones, which it may call. */
  replace?(usual: RecordActions<Kind>): Partial<RecordActions<Kind>>
}

/** What can be done with a record. Each promise settles with all that belongs to the action. */
export interface RecordActions<Kind> {
  /** Sends the record alone; `isNew` says whether the server has it. */
  performActualSave(isNew: boolean): Promise<Kind>
  /** Saves the record with its parts, and leaves the page where that is declared. */
  save(): Promise<Kind>
  /** Sends the files chosen for the record. Resolves when they are stored, or take too long to wait for. */
  waitForUploads(): Promise<void>

  edit(): Promise<void>
  /** Edits the record, or a new revision of it where the record has to stay as it is. */
  editIfApplicable(): Promise<void>
  cancel(): Promise<void>

  /** True when the record is gone. */
  deleteEntity(): Promise<boolean>
  /** Asks first. */
  checkCreatedByRefAndDeleteEntity(): Promise<boolean>
  requestDeletionAuthorization(): Promise<boolean>
  requestModificationAuthorization(): Promise<boolean>
  calculateModificationRight(permission?: string): Promise<Authorization>

  isRevisable(): boolean | Promise<boolean>
  mustRevise(): boolean | Promise<boolean>
  createRevision(): Promise<void>
  confirmAndCreateRevision(): Promise<void>
  canRollbackToRevision(): boolean | Promise<boolean>
  rollbackRevision(): Promise<void>
  confirmAndRollbackToRevision(): Promise<void>
  gotoLatestRevision(): Promise<void>
  /** Takes the record out of the archive. */
  resurrect(): Promise<void>
  /** The same, or makes a superseded revision the current one again. */
  revive(): Promise<void>
}

export interface RecordState<Kind> {
  readonly address: string
  /** Reactive; fields are bound to it. */
  readonly record: Kind
  /** Only a page goes elsewhere by itself. */
  readonly place: 'page' | 'dialog' | 'part'
  /** The server doesn't have it yet. */
  readonly isNew: boolean
  /** Has been created, and nothing else has happened to it since. */
  readonly justSaved: boolean
  readonly beingEdited: boolean
  /** Is there to be read: stored and not being changed. */
  readonly isViewed: boolean
  /** Something is being stored or deleted. */
  readonly busy: boolean
  /** It is edited and saved by the record around it. */
  readonly isSavedByHost: boolean
  /** The part that could not be saved, while a save waits to be completed. */
  readonly failedPart: string | undefined
  /** Fields that kept the last save from starting. */
  readonly invalidFields: readonly FormField[]

  readonly modificationAuthorization: Authorization
  readonly deletionAuthorization: Authorization
  /** Keeps a history, which changes are described for. */
  readonly keepsHistory: boolean
  readonly hasAiSuggestion: boolean
  /** What the user may make from the record now. */
  readonly relatedRecords: readonly RelatedKind[]
  /** Waits for a decision that can be made here. */
  readonly awaitsDecision: boolean
  readonly isSuperseded: boolean
  readonly hasLaterRevision: boolean

  /** True when all fields are valid; otherwise takes the user to the first that isn't. */
  checkFields(): Promise<boolean>
  /** Takes part in the validity of the screen; answers with the function that takes it out again. */
  registerField(field: FormField): () => void
  /** Takes part in every save; answers likewise. */
  register(part: SavePart<Kind>): () => void
  /** Asks what is being changed, where a history wants to know. False when the user gives up. */
  describeChange(action?: 'save' | 'delete'): Promise<boolean>
  approve(): Promise<void>
  reject(): Promise<void>
  /** Saves another state; the old one comes back if that fails. */
  changeState(state: string, options?: StateChangeOptions): Promise<void>
  /** The user begins to work on the record. */
  touch(): void
}

/** A record screen, as its own template, its buttons and the parts in it see it. */
export type EntityDetail<Kind extends TulanRecord = DetailRecord> = RecordState<Kind> & RecordActions<Kind>

export interface StateChangeOptions {
  /** The record's field. */
  field?: string
  /** In place of the screen's save. */
  save?(state: string): unknown
}

/** Nothing was saved or deleted, and the user knows why. */
export class NotSaved extends Error {
  readonly _ignorable = true
}
