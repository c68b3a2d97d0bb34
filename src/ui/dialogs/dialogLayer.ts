import type { InjectionKey } from 'vue'

/** What a dialog opened by `openDialog` gets from its place in the stack. */
export interface DialogLayer {
  /** Turns false when the dialog was closed and fades out. */
  readonly open: boolean
  dismiss(): void
}

export const dialogLayerKey: InjectionKey<DialogLayer | null> = Symbol('dialogLayer')
