import { clientConfig } from '@/core/config'
import { clearCache } from '@/core/http/myrest'
import { isUnreachable } from '@/core/http/repeatable'
import { leaveForLogin } from '@/core/leaving'
import { knownUser, page } from '@/core/page'
import { clock } from '@/ui/clock'
import { events } from '@/ui/events'
import { dismissToast, myalert, toasts } from '@/ui/messages/myalert'
import { t, type TextValues } from '@/ui/translate'
import type { SyncMessage, SyncResult } from './device/messages'

declare module '@/ui/events' {
  interface AppEvents {
    'tulan-sync-start': { count: number }
    'tulan-sync-success': { entityId: string; url: string }
    'tulan-sync-item-failed': { url: string; status: number; error: unknown }
  }
}

const lastToasts = new Map<'connection' | 'sync', number>()

/** Takes the place of the last message on the same subject. */
export function toast(key: string, values?: TextValues): void {
  const subject = key.includes('SYNC') ? 'sync' : 'connection'
  function show(): void {
    dismissToast(lastToasts.get(subject) ?? 0)
    myalert('pop-info', t(key, values))
    lastToasts.set(subject, toasts.at(-1)!.id)
  }
  // The main page has its texts once it has its user.
  if (page.user || clientConfig.isLoginPage()) show()
  else void knownUser().then(show)
}

/** The last run stopped at a server that is away; tries that end the same way are not told again. */
let isStalled = false
let lastStatus: number | undefined
let isLeaving = false

function complete({ successCount, failCount }: SyncResult): void {
  const isAway = lastStatus !== undefined && isUnreachable({ status: lastStatus })
  const isNews = !(isStalled && isAway && !successCount)
  isStalled = isAway
  if (failCount && isNews && !isLeaving) toast('OFFLINE.SYNC_FAILED')
  if (!failCount && successCount && !isLeaving) toast('OFFLINE.SYNC_SUCCESS', { count: successCount })
}

function leaveSoon(): void {
  // A page that is starting may be about to sign in with the remembered login.
  if (!page.user || isLeaving) return
  isLeaving = true
  toast('OFFLINE.SESSION_EXPIRED_SYNC_PAUSED')
  clock.after(1000, () => leaveForLogin())
}

/** Tells the user how a replay goes, whether the worker runs it or this page. */
export function handleWorkerMessage(message: SyncMessage | null): void {
  switch (message?.type) {
    case 'TULAN_SYNC_START':
      lastStatus = undefined
      isLeaving = false
      if (!isStalled) toast('OFFLINE.SYNC_STARTING', { count: message.count })
      return events.emit('tulan-sync-start', { count: message.count })
    case 'TULAN_SYNC_SUCCESS':
      clearCache()
      return events.emit('tulan-sync-success', { entityId: message.entityId, url: message.url })
    case 'TULAN_SYNC_ITEM_FAILED': {
      const { url, status, error } = message
      lastStatus = status
      clearCache()
      return events.emit('tulan-sync-item-failed', { url, status, error })
    }
    case 'TULAN_SYNC_COMPLETE':
      complete(message)
      return events.emit('tulan-sync-complete', message)
    case 'TULAN_SESSION_EXPIRED_SYNC_PAUSED':
      return leaveSoon()
  }
}
