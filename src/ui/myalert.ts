import { reactive } from 'vue'
import { clock } from './clock'
import { evalMessageContent } from './messageContent'

export interface InlineAlert {
  id: number
  type: string
  message: string
  title?: string
}

export interface Toast {
  id: number
  type: 'info' | 'success' | 'warning' | 'error'
  message: string
  title?: string
}

export const alerts = reactive<InlineAlert[]>([])
export const toasts = reactive<Toast[]>([])

const toastTime = 10_000
let lastId = 0

export interface AlertOptions {
  /** Fill the printf-style placeholders ("%s") in order. */
  values?: unknown[]
  title?: string
  /** Inline alerts shown so far stay. */
  keep?: boolean
}

/** Shows a short message: the "pop-" kinds as a toast, every other kind as an inline alert. */
export function myalert(kind = 'info', message?: string, { values, title, keep }: AlertOptions = {}): void {
  if (!keep) alerts.splice(0)
  if (!message) return
  const text = evalMessageContent(message, {}, values)
  const id = ++lastId
  if (kind.startsWith('pop-')) {
    toasts.push({ id, type: kind.slice(4) as Toast['type'], message: text, title })
    clock.after(toastTime, () => dismissToast(id))
  } else {
    alerts.push({ id, type: kind === 'error' ? 'danger' : kind, message: text, title })
  }
}

export function dismissToast(id: number): void {
  const index = toasts.findIndex((toast) => toast.id === id)
  if (index >= 0) toasts.splice(index, 1)
}

export function dismissAlert(id: number): void {
  const index = alerts.findIndex((alert) => alert.id === id)
  if (index >= 0) alerts.splice(index, 1)
}
