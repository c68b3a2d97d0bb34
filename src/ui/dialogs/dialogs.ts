import { markRaw, reactive, type Component } from 'vue'
import { t } from '../translate'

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

export type DialogSize = 'small' | 'medium' | 'large' | 'full'
export type ButtonStyle = 'primary' | 'success' | 'warning' | 'danger' | 'default'

export interface DialogButton<Value> {
  label: string
  value: Value
  style?: ButtonStyle
}

export interface QuestionOptions<Value> {
  title?: string
  titleStyle?: ButtonStyle
  /** Shown as text. */
  message: string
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

/** A message that only wants to be read. */
export async function inform(options: { title?: string; message: string }): Promise<void> {
  await ask({ ...options, buttons: [{ label: t('ACTIONS.GENERAL.OK'), value: true, style: 'primary' }] })
}

export interface FormOptions {
  title: string
  /** Holds the fields; it writes what is typed into an object that the caller gave it in `props`. */
  body: Component
  props?: Record<string, unknown>
  saveLabel: string
  saveStyle?: ButtonStyle
  closeLabel?: string
  closeStyle?: ButtonStyle
  size?: DialogSize
  /** Sends what was typed. False, or a rejection, leaves the dialog open with everything in it. */
  onSave(): boolean | void | Promise<boolean | void>
}

/** Asks for a few fields and closes once they are saved; false when the user gave up. */
export async function openForm(options: FormOptions): Promise<boolean> {
  const { default: FormDialog } = await import('./FormDialog.vue')
  return (await openDialog<boolean>(FormDialog, { ...options, body: markRaw(options.body) })) === true
}

export interface Media {
  /** An address that the page may load as it is. */
  source: string
  title?: string
  video?: boolean
  mimeType?: string
}

/** Shows an image or plays a video until the user closes it. */
export async function showMedia(media: Media): Promise<void> {
  const { default: MediaDialog } = await import('./MediaDialog.vue')
  await openDialog(MediaDialog, { ...media })
}
