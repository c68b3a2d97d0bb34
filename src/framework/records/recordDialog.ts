import { type InjectionKey, markRaw } from 'vue'
import type { TulanRecord } from '@/core/records/types'
import type { ViewComponent } from '@/framework/router/stateDef'
import { loadComponent } from '@/framework/router/views'
import { type DialogSize, openDialog } from '@/ui/dialogs/dialogs'

/** What a dialog provides to the record screen in it. */
export interface RecordDialogPlace {
  /** The element that takes the screen's buttons. */
  readonly buttons: HTMLElement | undefined
  /** Cancelling an edit goes back to the record and leaves the dialog open. */
  readonly isForViewing?: boolean
  onDeleted?(): void
  /** The server has the record, though perhaps not yet all that belongs to it. */
  onStored?(record: TulanRecord): void
  /** `find` looks for a new record whose answer is missing as the dialog is closed. */
  onClosing?(find: () => Promise<TulanRecord | undefined>): void
  /** Shows another revision of the record in its place. */
  showRevision?(revision: TulanRecord, beingEdited: boolean): Promise<void>
  /** With the saved record, or with nothing when the user gave up. */
  close(saved?: TulanRecord): void
}

export const recordDialogKey: InjectionKey<RecordDialogPlace> = Symbol('record dialog')

interface OpenRecordOptions {
  title: string
  /** A record screen, or how to load it. */
  screen: ViewComponent
  /** For the screen. */
  props: Record<string, unknown>
  isLeft?(): boolean
  size?: DialogSize
  /** Escape closes the dialog. */
  escape?: boolean
  isForViewing?: boolean
  afterDelete?(): void
  propsOfRevision?(id: string | undefined, beingEdited: boolean): Promise<Record<string, unknown>>
}

/**
 * Opens a record screen that has no module in a dialog; resolves with the saved record, or with nothing.
 *
 * @example
 * const cost = await openRecord<Cost>({ title, screen: () => import('./CostForm.vue'), props: { cost } })
 */
export async function openRecord<Kind extends TulanRecord>({
  screen,
  isLeft,
  ...options
}: OpenRecordOptions): Promise<Kind | undefined> {
  const [dialog, page] = await Promise.all([import('./RecordDialog.vue'), loadComponent(screen)])
  if (isLeft?.()) return undefined
  return openDialog<Kind>(dialog.default, { ...options, screen: markRaw(page) })
}
