import type { Moment } from '@/ui/dialogs/pause'
import type { Preventive } from '../../preventive/preventive'
import type { TreeElement } from './elements'

/** What the tree needs of the page that holds it. It is read when needed, so give getters or a reactive object. */
export interface FormHost {
  /** None until a new form is saved. */
  readonly formId?: string
  readonly name?: string
  readonly uniqueName?: string
  readonly originalEntityId?: string
  /** Of the loaded form, or else of the page's company. */
  readonly ownerId?: string
  /** The actions that stem from the form, by id. */
  readonly preventivesCache: ReadonlyMap<string, Preventive>
  /** Leads to one of the page's own fields that keeps a new form from being stored. */
  checkFields(): Promise<boolean>
  /**
   * Settles once the form is stored, in place or as a new revision; rejects when it is not. Of what is typed in an
   * open element it stores only that of the given one. `atPause` is when it may ask somebody who types.
   */
  save(typed?: TreeElement, atPause?: Moment): Promise<unknown>
}
