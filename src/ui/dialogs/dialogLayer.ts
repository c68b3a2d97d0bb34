import { inject, type InjectionKey, onScopeDispose, provide, shallowReactive } from 'vue'

/** What a dialog opened by `openDialog` gets from its place in the stack. */
export interface DialogLayer {
  /** Turns false when the dialog was closed and fades out. */
  readonly open: boolean
  readonly isUnasked?: boolean
  dismiss(): void
}

export const dialogLayerKey: InjectionKey<DialogLayer | null> = Symbol('dialogLayer')

type IsSending = () => boolean
const sendersKey: InjectionKey<Set<IsSending>> = Symbol('senders in a dialog')

/** Whatever in a dialog sends what was entered keeps it open until the answer, so that its page hears of it. */
export function holdDialog(isSending: IsSending): void {
  const senders = inject(sendersKey, undefined)
  senders?.add(isSending)
  onScopeDispose(() => senders?.delete(isSending))
}

export function provideSenders(): ReadonlySet<IsSending> {
  const senders = shallowReactive(new Set<IsSending>())
  provide(sendersKey, senders)
  return senders
}
