import { reactive } from 'vue'
import { clock } from '../clock'
import { fillInOrder } from './messageContent'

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
/** Requests that fail for one reason do so at about the same time: it is told once. */
const together = 3000
let lastId = 0

/** What is left of each toast's time, and what stops its clock. */
const timers = new Map<number, { left: number; since: number; stop(): void }>()
let held = false

function startTimer(id: number, left: number): void {
  const stop = held ? () => {} : clock.after(left, () => dismissToast(id))
  timers.set(id, { left, since: clock.now(), stop })
}

/** Stops the clocks of all toasts while somebody reads them, and lets them go on. */
export function holdToasts(hold: boolean): void {
  if (hold === held) return
  held = hold
  for (const [id, { left, since, stop }] of timers) {
    stop()
    startTimer(id, hold ? left - (clock.now() - since) : left)
  }
}

export interface AlertOptions {
  /** Fill the printf-style placeholders ("%s") in order. */
  values?: unknown[]
  title?: string
  /** Inline alerts shown so far stay. */
  keep?: boolean
}

const toastTypes: Record<string, Toast['type']> = {
  'pop-info': 'info',
  'pop-success': 'success',
  'pop-warning': 'warning',
  'pop-error': 'error',
}

const hasJustFailed = (text: string): boolean =>
  toasts.some(
    ({ id, type, message }) =>
      type === 'error' && message === text && clock.now() - (timers.get(id)?.since ?? 0) < together,
  )

/** Shows a short message: the "pop-" kinds as a toast, every other kind as an inline alert. */
export function myalert(kind = 'info', message?: string, { values, title, keep }: AlertOptions = {}): void {
  if (!keep) alerts.splice(0)
  if (!message) return
  const text = fillInOrder(message, values)
  const type = toastTypes[kind]
  if (type === 'error' && hasJustFailed(text)) return
  const id = ++lastId
  if (type) {
    toasts.push({ id, type, message: text, title })
    startTimer(id, toastTime)
  } else {
    alerts.push({ id, type: kind === 'error' ? 'danger' : kind, message: text, title })
  }
}

export function dismissToast(id: number): void {
  timers.get(id)?.stop()
  timers.delete(id)
  const index = toasts.findIndex((toast) => toast.id === id)
  if (index >= 0) toasts.splice(index, 1)
}

export function dismissAlert(id: number): void {
  const index = alerts.findIndex((alert) => alert.id === id)
  if (index >= 0) alerts.splice(index, 1)
}
