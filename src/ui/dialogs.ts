import { markRaw, reactive, type Component } from 'vue'

/** One open dialog of the stack; the last one is on top. */
export interface OpenDialog {
  id: number
  component: Component
  props: Record<string, unknown>
  close(result?: unknown): void
}

export const openDialogs = reactive<OpenDialog[]>([])
let lastId = 0

/**
 * Opens a dialog above every other. The component shows itself (with `ModalDialog`) and emits
 * `close` with its result; the promise settles with it, or with undefined when it was dismissed.
 */
export function openDialog<Result>(
  component: Component,
  props: Record<string, unknown> = {},
): Promise<Result | undefined> {
  return new Promise((resolve) => {
    const id = ++lastId
    openDialogs.push({
      id,
      component: markRaw(component),
      props,
      close(result) {
        const index = openDialogs.findIndex((dialog) => dialog.id === id)
        if (index < 0) return
        openDialogs.splice(index, 1)
        resolve(result as Result | undefined)
      },
    })
  })
}

export type ButtonStyle = 'primary' | 'success' | 'warning' | 'danger' | 'default'

export interface DialogButton<Value> {
  label: string
  value: Value
  style?: ButtonStyle
}

export interface QuestionOptions<Value> {
  title?: string
  /** Shown as text. */
  message: string
  /** Colours the title. */
  style?: ButtonStyle
  /** In reading order; the last one is what Enter presses. */
  buttons: DialogButton<Value>[]
  /** Escape and the close control answer undefined; false leaves only the buttons. */
  dismissible?: boolean
}

/** Asks with any set of buttons; undefined when the user dismissed the question. */
export async function ask<Value>(options: QuestionOptions<Value>): Promise<Value | undefined> {
  const { default: QuestionDialog } = await import('./QuestionDialog.vue')
  return openDialog<Value>(QuestionDialog, { ...options })
}

export interface ConfirmOptions {
  title?: string
  message: string
  confirmLabel: string
  cancelLabel: string
  confirmStyle?: ButtonStyle
  cancelStyle?: ButtonStyle
}

export async function confirm(options: ConfirmOptions): Promise<boolean> {
  const answer = await ask({
    title: options.title,
    message: options.message,
    buttons: [
      { label: options.cancelLabel, value: false, style: options.cancelStyle ?? 'default' },
      { label: options.confirmLabel, value: true, style: options.confirmStyle ?? 'primary' },
    ],
  })
  return answer === true
}
