import { type InjectionKey, markRaw } from 'vue'
import type { TulanRecord } from '@/core/records/types'
import type { ViewComponent } from '@/framework/router/stateDef'
import { loadComponent } from '@/framework/router/views'
import { type DialogSize, openDialog } from '@/ui/dialogs/dialogs'

/** What a dialog is to the record screen in it. */
export interface RecordDialogPlace {
  /** The element that takes the screen's buttons. */
  readonly buttons: HTMLElement | undefined
  /** With the saved record, or with nothing when the user gave up. */
  close(saved?: TulanRecord): void
}

export const recordDialogKey: InjectionKey<RecordDialogPlace> = Symbol('record dialog')

export interface RecordDialogOptions {
  title: string
  /** A record screen, or how to load it. */
  screen: ViewComponent
  /** For the screen. */
  props: Record<string, unknown>
  size?: DialogSize
}

/** Opens a record in a dialog; answers with the record as it was saved, or with nothing. */
export async function openRecord<Kind extends TulanRecord>({
  screen,
  ...options
}: RecordDialogOptions): Promise<Kind | undefined> {
  const [dialog, page] = await Promise.all([import('./RecordDialog.vue'), loadComponent(screen)])
  return openDialog<Kind>(dialog.default, { ...options, screen: markRaw(page) })
}
