import { defineComponent, onScopeDispose } from 'vue'
import { page } from '@/core/page'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import { openDialogs } from '@/ui/dialogs/dialogs'
import { askForPermission, shouldAskForPermission } from './browserPermission'

const delay = 2000

/** Shows nothing; asks for the browser's permission to notify once the user has seen the page. */
export default defineComponent(() => {
  const stop = clock.after(delay, () => {
    // The question would cover a dialog, or land on the page that is being opened.
    const isBusy = page.stateBeingChanged || openDialogs.length > 0
    if (!isBusy && shouldAskForPermission()) void attempt(askForPermission)
  })
  onScopeDispose(stop)
  return () => null
})
