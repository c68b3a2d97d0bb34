import { refusedReads, showForbiddenDialog } from '@/core/http/forbiddenDialog'
import { registerNavigation } from '@/core/http/hooks'
import { go, type StateChange, useState } from '@/framework/router/router'
import { inform } from '@/ui/dialogs/dialogs'
import { events } from '@/ui/events'
import { alerts, dismissAlert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { keepPlaces } from './places'

const state = useState()

interface KnownReason {
  /** The user has been told. */
  _ignorable?: boolean
  /** 0 when the server can't be reached. */
  status?: number
  offlineNotCached?: boolean
}
const reasonOf = (reason: unknown): KnownReason => Object(reason)

/** Keeps failures off the console that are dealt with. */
function dropKnownRejection(event: PromiseRejectionEvent): void {
  const { _ignorable, status } = reasonOf(event.reason)
  if (!_ignorable && status !== 0) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

async function tellNotOnDevice(): Promise<void> {
  await inform({ message: t('OFFLINE.RECORD_NOT_AVAILABLE_OFFLINE') })
  if (!state.name) await go('home')
}

/** The page that the user comes from stays when the next one can't open; one that is read anew has none before it. */
function isStillBefore(next: StateChange): boolean {
  const isSame = state.name === next.state && JSON.stringify(state.params) === JSON.stringify(next.params)
  return !!state.name && !isSame
}

/** An error goes with its page, unless the page changed by itself before anybody could read it. */
function dropReadErrors(): void {
  let read: number[] = []
  let left: number[] = []
  const note = () => (read = alerts.filter(({ type }) => type === 'danger').map(({ id }) => id))
  for (const input of ['pointerdown', 'keydown', 'popstate']) window.addEventListener(input, note, true)
  events.on('state-change-start', () => (left = read))
  events.on('state-change-success', () => left.forEach(dismissAlert))
}

/** What the page does of itself when its states change. */
export function followNavigation(): void {
  dropReadErrors()
  keepPlaces()
  registerNavigation({
    go: async (name) => void (await go(name)),
    open: (address) => location.assign(`#/${address}`),
  })
  events.on('state-change-start', () => (refusedReads.any = false))
  events.on('state-change-error', (error) => {
    if (refusedReads.any && reasonOf(error.reason)._ignorable) {
      error.told = true
      if (error.onRefused) error.onRefused()
      else void showForbiddenDialog(isStillBefore(error) ? null : undefined)
    }
    if (!reasonOf(error.reason).offlineNotCached) return
    error.handled = true
    void tellNotOnDevice()
  })
  window.addEventListener('unhandledrejection', dropKnownRejection)
}
