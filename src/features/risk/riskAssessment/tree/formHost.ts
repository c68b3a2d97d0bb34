import type { Preventive } from '../../preventive/preventive'

/** What the tree needs of the page that holds it. It is read when needed, so give getters or a reactive object. */
export interface FormHost {
  /** None until a new form is saved. */
  readonly formId?: string
  readonly name?: string
  readonly uniqueName?: string
  readonly originalEntityId?: string
  /** Of the loaded form, or else of the page's company. */
  readonly ownerId?: string
  /** The record as the server has it; another object after each save. */
  readonly stored?: object
  /** The actions that stem from the form, by id. */
  readonly preventivesCache: ReadonlyMap<string, Preventive>
  /** Settles once the form is stored, in place or as a new revision; rejects when it is not. */
  save(): Promise<unknown>
}
