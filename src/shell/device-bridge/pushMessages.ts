import type { PushMessageDetail, PushPayload } from '@/ui/deviceBridge'

const tapKey = 'tappedPushMessage'

const eventOf = (detail: PushMessageDetail) => new CustomEvent('message', { detail })

/**
 * Where push messages are announced. A tap that starts the app comes some pages before anybody listens, so
 * it is kept for the first listener.
 */
export class PushMessages extends EventTarget {
  private isHeard = false

  announce(detail: PushMessageDetail, isLeavingPage: boolean): void {
    if (detail.clickNotification && (isLeavingPage || !this.isHeard))
      sessionStorage.setItem(tapKey, JSON.stringify(detail))
    else this.dispatchEvent(eventOf(detail))
  }

  override addEventListener(...given: Parameters<EventTarget['addEventListener']>): void {
    super.addEventListener(...given)
    if (given[0] !== 'message') return
    this.isHeard = true
    const kept = sessionStorage.getItem(tapKey)
    sessionStorage.removeItem(tapKey)
    if (kept) queueMicrotask(() => this.dispatchEvent(eventOf(JSON.parse(kept) as PushMessageDetail)))
  }
}

export function linkIn(payload: PushPayload): string | undefined {
  const url = typeof payload.data === 'object' ? payload.data?.url : payload.url
  return typeof url === 'string' ? url : undefined
}

/** An open dialog may hold input; forms and uploads that would lose something object to the event. */
export const hasUnsavedWork = (): boolean =>
  !!document.querySelector('[role=dialog].v-overlay--active') ||
  !window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
