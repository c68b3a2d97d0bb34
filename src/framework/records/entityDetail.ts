import type { RecordAddress, RightId } from '@/catalog'
import type { InterfaceName } from '@/catalog/recordTypes/interfaceNames'
import type { FollowUp } from '@/core/records/followUps'
import type { Merged } from '@/core/records/mergeRecord'
import type { EntityReference, TulanRecord } from '@/core/records/types'
import type { SendTarget } from '@/core/uploads/uploads'
import type { StateParams } from '@/framework/router/router'
import type { FormField } from '../fields/form'
import type { Count } from './lifeCycle/draft'
import type { KeptEdit } from './lifeCycle/keptEdit'
import type { NeededRead } from './lifeCycle/neededReads'
import type { LeaveQuestion } from './lifeCycle/unsavedWork'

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

export interface Destination {
  state: string
  params?: StateParams
}

/** The name of a state, which gets the record's id if its address takes one, or a function of the record. */
export type RedirectTo<Kind> = string | ((record: Kind) => Destination | undefined)

/** Where the page goes after each event; `undefined` makes it stay. */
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

/** Overrides the rights that are needed to change or delete a record. */
export interface RecordRights<Kind> {
  modify?: RightId
  delete?: RightId
  /** For records that other users created. */
  modifyOthers?: RightId
  deleteOthers?: RightId
  /** False when nobody can be asked for permission to change it. */
  canRequestModification?: boolean
  canNonOwnerModifyEntity?(record: Kind): boolean
}

/** The kinds of follow-up records that can be created from a record. */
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
  /** `before` is what the server had until this save, also from others; nothing for a new record. */
  save(record: Kind, before?: Kind): unknown
  /** Whether a retry has to save it again; without this, a stored part is not repeated. */
  changed?(): boolean
  /** Whether the user has gone on typing there since it was sent: the form then stays open. */
  hasTypedOn?(): boolean
  /** Called when the user works on the form. */
  touch?(event?: Event): void
  /** What it sends after the record, as far as that is known before. */
  followUps?(record: Kind): FollowUp[]
}

interface Question {
  /** Keys of texts. */
  title: string
  message: string
}

/** How an embedded record takes part in the save of its host. */
export interface WithHost<Kind> extends Pick<SavePart<unknown>, 'order' | 'name'> {
  /**
   * A new record that the user left empty is neither validated nor sent. A function decides for itself what
   * "filled in" means.
   */
  onlyIfFilledIn?: boolean | ((record: Kind) => boolean)
  /** It is neither checked nor saved, as while a choice in the host hides it. */
  isLeftOut?(): boolean
  /** A new record as it is sent, with an id of its own: a phone keeps it until the host is stored. */
  toSend?(): Kind
}

export interface EntityDetailOptions<Kind extends TulanRecord> {
  /** The declaration in `module.ts`, which gives the address and the redirects. */
  module?: object
  /** For records without a module: where the server keeps them, as "healthcare/intervention". */
  address?: RecordAddress
  /** Is edited in place. Undefined while it is being read: the form is blocked, and nothing is saved. */
  record: () => Kind | undefined
  props?: RecordScreenProps
  /**
   * Fills in what the fields need to be bound to, whenever the record comes from elsewhere. It is also given copies
   * of newer records, so it changes nothing else.
   */
  prepare?(record: Kind): void
  /**
   * Before a change is saved the stored record is read, so that what others have saved since stays. Overrides how,
   * where the page didn't get it by its id; false for what nobody else can change.
   */
  readNewest?: false | ((record: Kind) => Promise<Kind | null | undefined>)
  /** Overrides how the changes made here are laid over the newest record. */
  merge?(before: Kind, edited: Kind, newest: Kind): Merged<Kind>
  /** Overrides the module's redirects. */
  after?: Redirects<Kind>
  rights?: RecordRights<Kind>
  relatedRecords?: readonly RelatedKind[]
  /** Newest revision of the record. */
  latestRevision?: () => EntityReference | TulanRecord | undefined
  /** Overrides the texts of the questions about revisions, and about leaving with unsaved changes. */
  questions?: { revision?: Question; rollback?: Question; noRollback?: Question; leave?: LeaveQuestion }
  /** What was typed is there again when the record is edited next, so nobody is asked before leaving. */
  isKeptOnLeaving?(): boolean
  /** A change of a record that keeps a history need not be described. */
  allowEmptyHistoryDescription?: boolean
  /** Edit mode goes on after an update; a function is asked after every save, also after the first. */
  staysInEditMode?: boolean | (() => boolean)
  /** May be saved without a connection, although its class is not offline capable. */
  offlineEnabled?: boolean
  /** What was saved without a connection stays in the form, which otherwise is ready for the next record. */
  keepsQueuedEntry?: boolean
  /** The page for a new record opens only with a connection: after a save without one its list follows. */
  needsConnection?: boolean
  /** Inside another record: is edited and saved together with it. */
  withHost?: WithHost<Kind>

  /** Further owners of the files that are chosen in the form. */
  uploadTarget?(saved: Kind): SendTarget
  /** What the screen itself sends after the record, beside its files and parts. */
  followUps?(record: Kind): FollowUp[]
  /** For records that somebody has to approve. */
  decision?: { approve(): unknown; reject(): unknown }

  // Each is awaited. Those called "pre..." stop what follows when they reject.
  preEdit?(): unknown
  preSave?(): unknown
  /** `before` is what the server had until this save, also from others; nothing for a new record. */
  postSave?(saved: Kind, before?: Kind): unknown
  /**
   * The form was emptied for the next record. Only for pages that keep nothing beside the record, or empty it here:
   * all others open again.
   */
  postReset?(): unknown
  postResurrect?(): unknown
  postCancel?(): unknown
  postDelete?(): unknown

  /** Overrides actions; the overrides may call the defaults. */
  replace?(defaults: RecordActions<Kind>): Partial<RecordActions<Kind>>
}

/** What can be done with a record. Each promise settles with all that belongs to the action. */
export interface RecordActions<Kind> {
  /** Sends the record without its parts; `isNew` says whether the server has it. */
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
  /** Deletes after a confirmation. */
  checkCreatedByRefAndDeleteEntity(): Promise<boolean>
  requestDeletionAuthorization(): Promise<boolean>
  /** Offers to delete in place of asking for it: the user may have been given that right. The server decides. */
  offerDeletion(): void
  requestModificationAuthorization(): Promise<boolean>
  calculateModificationRight(permission?: RightId): Promise<Authorization>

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

export interface RecordState<Kind extends object> {
  readonly address: RecordAddress
  /** Fields are bound to it. Always the current record, also when destructured before that arrived. */
  readonly record: Kind
  /**
   * As the server has it, as far as the page knows: without what is being edited, and with what others have changed
   * once that is taken over. Of a new record what it was before anybody worked on it.
   */
  readonly stored: Readonly<Kind>
  /** The record has not arrived yet. */
  readonly isLoading: boolean
  /** Only a page redirects. */
  readonly place: 'page' | 'dialog' | 'step' | 'part'
  /** The server doesn't have it yet. */
  readonly isNew: boolean
  /** Has been created, and nothing else has happened to it since. */
  readonly justSaved: boolean
  readonly beingEdited: boolean
  /** Stored and not in edit mode. */
  readonly isViewed: boolean
  /** Something is being stored or deleted. */
  readonly busy: boolean
  /** It is edited and saved by the record or the wizard around it. */
  readonly isSavedByHost: boolean
  /** The part that could not be saved, while a save waits to be completed. */
  readonly failedPart: string | undefined
  /** That part comes before the record, which was not sent either. */
  readonly failedBeforeRecord: boolean
  /** The request that creates the record got no answer: the server may have stored it all the same. */
  readonly mayBeStored: boolean
  /** What was saved last waits on the device. */
  readonly isQueued: boolean
  /** The module's list that has this record. */
  readonly list: (Destination & { title: string }) | undefined
  /** Fields that kept the last save from starting. */
  readonly invalidFields: readonly FormField[]
  /** No field is known to be wrong or missing just now. */
  readonly isValid: boolean

  /** Missing while the server is asked. */
  readonly modificationAuthorization: Authorization | undefined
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

  /** Whether the record's class has this interface; false until the catalogue of classes is loaded. */
  implements(name: InterfaceName): boolean
  /**
   * True when all fields are valid; otherwise takes the user to the first that isn't. With `whileTyping` nobody has
   * pressed for it: what is being typed stays as it is, and has the focus.
   */
  checkFields(whileTyping?: boolean): Promise<boolean>
  /** Adds a field to the validation; returns the function that removes it. */
  registerField(field: FormField): () => void
  /**
   * Nothing is saved in which others' changes bring about what the page itself refuses; a text says why. Returns how to
   * end that.
   */
  refuseWhile(isRefused: () => string | boolean): () => void
  /**
   * For what follows from other fields, as an end from a start and a length: where a colleague and this user have both
   * changed some of them, it is counted anew. `count` replaces fields of the merged record and changes nothing inside
   * them, which others share. Returns how to end that.
   */
  countFrom(fields: readonly (keyof Kind)[], count: Count<Kind>): () => void
  /** Saving waits for something that the form reads and stores, as long as it is needed. */
  needs(read: NeededRead, isNeeded?: () => boolean): void
  /** Adds a step to every save; returns the function that removes it. */
  register(part: SavePart<Kind>): () => void
  /**
   * For a request of the screen's own that stores the whole record: by then the record has what others have saved
   * since. It shows the answer, and is as before when the request fails.
   */
  sendRecord(send: () => Promise<Kind>): Promise<Kind>
  /** Shows a newer copy that the server has given. What the user has changed since stays. */
  renew(newest: Kind): void
  /** What the user has made of the record, for a draft on the device. */
  keptEdit(): KeptEdit<Kind>
  /** Fills the form with such an edit, as it was left. True when that replaces what somebody else has changed since. */
  continueEdit(edit: KeptEdit<Kind>): boolean
  /**
   * Asks what is being changed, where a history wants to know. False when the user gives up. A `step` is what the
   * pressed button says, if that isn't "Save" or "Delete".
   */
  describeChange(action?: 'save' | 'delete', step?: string): Promise<boolean>
  approve(): Promise<void>
  reject(): Promise<void>
  /** Saves another state; the old one comes back if that fails. */
  changeState(state: string, options?: StateChangeOptions): Promise<void>
  /** The user works on the record. */
  touch(event?: Event): void
}

/** A record screen, as its own template, its buttons and the parts in it see it. */
export type EntityDetail<Kind extends TulanRecord = DetailRecord> = RecordState<Kind> & RecordActions<Kind>

export interface StateChangeOptions {
  /** The record's field. */
  field?: string
  /** Replaces the screen's save. */
  save?(state: string): unknown
  /** What the pressed button says. */
  label?: string
}

/** Nothing was saved or deleted, and the user knows why. */
export class NotSaved extends Error {
  readonly _ignorable = true
}
