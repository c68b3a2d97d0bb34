import { markRaw, reactive, shallowReactive, type Component } from 'vue'
import type { Moment } from './pause'
import { loadFile } from '../loadFile'
import { t } from '../translate'

/** One open dialog of the stack; the last one is on top. */
export interface OpenDialog {
  id: number
  component: Component
  props: Record<string, unknown>
  /** It has come by itself: keys that were meant for the page answer nothing. */
  isUnasked?: boolean
  /** Somebody's answer is waited for, and nothing else. */
  isQuestion?: boolean
  close(result?: unknown): void
}

export const openDialogs = reactive<OpenDialog[]>([])
let lastId = 0

/** Whether the user is in the middle of one, also of one that is part of its page. */
export const isDialogOpen = (): boolean =>
  openDialogs.length > 0 || !!document.querySelector('.modal-dialog.v-overlay--active')

interface DialogProps extends Record<string, unknown> {
  /** Dismisses the dialog: there is nothing to decide any more. */
  signal?: AbortSignal
}

interface Unasked {
  /** For a dialog that comes by itself; `usePause` gives the moment. */
  when?: Moment
}

/**
 * Opens a dialog above every other. The component shows itself (with `ModalDialog`) and emits
 * `close` with its result; the promise settles with it, or with undefined when it was dismissed.
 *
 * @example const range = await openDialog<DateRange>(RangeDialog, { title })
 */
export async function openDialog<Result>(
  component: Component,
  props: DialogProps = {},
  { when, isQuestion }: Unasked & Pick<OpenDialog, 'isQuestion'> = {},
): Promise<Result | undefined> {
  if (when && !(await when())) return undefined
  return new Promise((resolve) => {
    const { signal } = props
    if (signal?.aborted) return resolve(undefined)
    const id = ++lastId
    function close(result?: unknown): void {
      const index = openDialogs.findIndex((dialog) => dialog.id === id)
      if (index < 0) return
      openDialogs.splice(index, 1)
      resolve(result as Result | undefined)
    }
    openDialogs.push({ id, component: markRaw(component), props, isUnasked: !!when, isQuestion, close })
    signal?.addEventListener('abort', () => close())
  })
}

export type DialogSize = 'small' | 'medium' | 'large' | 'full'
export type ButtonStyle = 'primary' | 'success' | 'warning' | 'danger' | 'default'

export interface DialogButton<Value> {
  label: string
  value: Value
  style?: ButtonStyle
  /** Never has the focus when the question opens. True by default for the style "danger". */
  destructive?: boolean
}

export interface QuestionOptions<Value> extends Unasked {
  /** Of the dialog's element. */
  id?: string
  title?: string
  titleStyle?: ButtonStyle
  /** Shown as text. */
  message: string
  /** In reading order; Enter presses the last one that is not destructive. */
  buttons: DialogButton<Value>[]
  /** Escape and the close control answer undefined; false leaves only the buttons. */
  dismissible?: boolean
  /** Escape dismisses it, but there is no close control. */
  hideClose?: boolean
  /** Dismisses the question when it answers itself. */
  signal?: AbortSignal
}

/**
 * Asks with any set of buttons; undefined when the user dismissed the question.
 *
 * @example await ask({ message, buttons: [{ label: t('FORMS.NO'), value: 0 }, { label: t('FORMS.YES'), value: 1 }] })
 */
export async function ask<Value>({ when, ...question }: QuestionOptions<Value>): Promise<Value | undefined> {
  const { default: QuestionDialog } = await loadFile(() => import('./QuestionDialog.vue'))
  return openDialog<Value>(QuestionDialog, question, { when, isQuestion: true })
}

export interface ConfirmOptions extends Unasked {
  title?: string
  message: string
  confirmLabel: string
  cancelLabel: string
  confirmStyle?: ButtonStyle
  cancelStyle?: ButtonStyle
  /** Confirming deletes or discards something, so Enter cancels. True by default for the style "danger". */
  destructive?: boolean
  /** Dismisses the question when it answers itself. */
  signal?: AbortSignal
}

/**
 * Asks a yes-or-no question.
 *
 * @example
 * if (await confirm({ message, confirmLabel: t('ACTIONS.DELETE'), cancelLabel, confirmStyle: 'danger' })) remove()
 */
export async function confirm(options: ConfirmOptions): Promise<boolean> {
  const { destructive = options.confirmStyle === 'danger' } = options
  const answer = await ask({
    title: options.title,
    message: options.message,
    when: options.when,
    signal: options.signal,
    buttons: [
      {
        label: options.cancelLabel,
        value: false,
        style: options.cancelStyle ?? 'default',
        destructive: false,
      },
      { label: options.confirmLabel, value: true, style: options.confirmStyle ?? 'primary', destructive },
    ],
  })
  return answer === true
}

/** A message that only wants to be read. */
export async function inform(options: { title?: string; message: string }): Promise<void> {
  await ask({ ...options, buttons: [{ label: t('ACTIONS.GENERAL.OK'), value: true, style: 'primary' }] })
}

export interface FormOptions extends Unasked {
  title: string
  /** Holds the fields; it writes what is entered into an object, or a reactive list, of `props`. */
  body: Component
  props?: Record<string, unknown>
  saveLabel: string
  saveStyle?: ButtonStyle
  closeLabel?: string
  closeStyle?: ButtonStyle
  size?: DialogSize
  /** It only asks what to do or to show: nobody who leaves the page minds what was entered. */
  isQuestion?: boolean
  /** Sends what was typed. False, or a rejection, leaves the dialog open with everything in it. */
  onSave(): boolean | void | Promise<boolean | void>
  /** Closes the form as giving up does: what it asks for was entered elsewhere. */
  signal?: AbortSignal
  /** Something else to do with what the form is about, at the dialog's far side; it ends like `onSave`. */
  aside?: { label: string; act: FormOptions['onSave'] }
}

/**
 * Asks for a few fields and closes once they are saved; false when the user gave up.
 *
 * @example await openForm({ title, body: NameEntry, props: { entry }, saveLabel, onSave: () => store(entry) })
 */
export async function openForm({ when, ...options }: FormOptions): Promise<boolean> {
  const { default: FormDialog } = await loadFile(() => import('./FormDialog.vue'))
  // Nothing is entered in a plain list, and to watch the thousands that it may hold takes long.
  const given = Object.entries(options.props ?? {}).map(([name, value]) => [
    name,
    Array.isArray(value) ? shallowReactive(value) : value,
  ])
  const props = { ...options, body: markRaw(options.body), props: Object.fromEntries(given) }
  return (await openDialog<boolean>(FormDialog, props, { when, isQuestion: options.isQuestion })) === true
}

export interface Media {
  /** An address that the page may load as it is. */
  source: string
  title?: string
  video?: boolean
}

/** Shows an image or plays a video until the user closes it. */
export async function showMedia(media: Media): Promise<void> {
  const { default: MediaDialog } = await loadFile(() => import('./MediaDialog.vue'))
  await openDialog(MediaDialog, { ...media })
}
