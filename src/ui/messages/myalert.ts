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
const sameFailureWithin = 3000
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
  /** The text of a toast that makes way for this one. */
  replaces?: string
}

const toastTypes: Record<string, Toast['type']> = {
  'pop-info': 'info',
  'pop-success': 'success',
  'pop-warning': 'warning',
  'pop-error': 'error',
}

/** The calls whose failure a message tells of, by the message's id. */
const failedCalls = new Map<number, Set<string>>()
let failingCall: string | undefined

function linkToFailingCall(id: number): void {
  if (failingCall) failedCalls.set(id, (failedCalls.get(id) ?? new Set<string>()).add(failingCall))
}

/** Links the messages that `report` shows to a call, so that `dismissFailureOf` finds them. */
export function reportFailureOf(call: string, report: () => void): void {
  failingCall = call
  try {
    report()
  } finally {
    failingCall = undefined
  }
}

/** Removes the failure message of a call that has succeeded since, unless it stands for other calls too. */
export function dismissFailureOf(call: string): void {
  for (const [id, calls] of failedCalls) {
    if (!calls.delete(call) || calls.size) continue
    dismissToast(id)
    dismissAlert(id)
  }
}

const recentFailure = (text: string, heading?: string): Toast | undefined =>
  toasts.find(
    ({ id, type, message, title }) =>
      type === 'error' &&
      message === text &&
      title === heading &&
      clock.now() - (timers.get(id)?.since ?? 0) < sameFailureWithin,
  )

/** Shows another message in place of a toast, if that is still there. */
function replace(shown: Toast | undefined, message: string, title?: string): boolean {
  if (!shown) return false
  Object.assign(shown, { message, title })
  timers.get(shown.id)?.stop()
  startTimer(shown.id, toastTime)
  return true
}

let told = 0
/** How many messages there have been, for whoever has something to say only if nobody else had. */
export const messagesTold = (): number => told

let silentActions = 0

/** Runs what needs no word of its own when it succeeds. Its failures are told. */
export async function withoutSuccess<Result>(action: () => Promise<Result>): Promise<Result> {
  silentActions++
  try {
    return await action()
  } finally {
    silentActions--
  }
}

/** For whoever says more of what was done than that it succeeded. */
export function dismissSuccess(): void {
  for (const { id } of toasts.filter(({ type }) => type === 'success')) dismissToast(id)
}

/**
 * Shows a short message: the "pop-" kinds as a toast, every other kind as an inline alert.
 *
 * @example myalert('pop-success', t('ZONE.HASBEEN_CREATED'))
 */
export function myalert(
  kind = 'info',
  message?: string,
  { values, title, keep, replaces }: AlertOptions = {},
): void {
  if (!keep) for (const { id } of alerts.splice(0)) failedCalls.delete(id)
  if (!message) return
  const text = fillInOrder(message, values)
  const type = toastTypes[kind]
  if (type === 'success' && silentActions) return
  told++
  // Work that is saved often, or a list that is filtered, piles up no toasts.
  const former = toasts.find((toast) =>
    type === 'success' ? toast.type === type : toast.message === replaces,
  )
  if (replace(former, text, title)) return
  const shown = type === 'error' && recentFailure(text, title)
  const id = shown ? shown.id : ++lastId
  linkToFailingCall(id)
  if (shown) return
  if (type === 'info') dismissSuccess()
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
  failedCalls.delete(id)
  const index = toasts.findIndex((toast) => toast.id === id)
  if (index >= 0) toasts.splice(index, 1)
}

/** Takes back what no longer holds. */
export function dismissMessage(text: string): void {
  for (const { id } of toasts.filter(({ message }) => message === text)) dismissToast(id)
}

export function dismissAlert(id: number): void {
  failedCalls.delete(id)
  const index = alerts.findIndex((alert) => alert.id === id)
  if (index >= 0) alerts.splice(index, 1)
}
