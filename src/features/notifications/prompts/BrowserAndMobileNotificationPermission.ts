import { defineComponent, onScopeDispose } from 'vue'
import { attempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import { askForPermission, shouldAskForPermission } from './browserPermission'

const delay = 2000

/** Shows nothing; asks for the browser's permission to notify once the user has seen the page. */
export default defineComponent(() => {
  const stop = clock.after(delay, () => {
    if (shouldAskForPermission()) void attempt(askForPermission)
  })
  onScopeDispose(stop)
  return () => null
})
