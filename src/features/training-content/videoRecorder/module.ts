/*
 * Declares the recorder to the framework: support and recording state are at hand at once, while
 * the recorder itself is imported lazily.
 */
import { defineModule, lazy } from '@/framework/declaration/defineModule'
import { isSupported, recordingPhase } from './recording'

export default defineModule({
  frame: {
    recorder: {
      isSupported,
      isRecording: () => !!recordingPhase.value,
      open: lazy(() => import('./recordVideo'), 'openTeamRecorder'),
    },
  },
  contributions: {
    videoRecorders: {
      screen: { isSupported, record: lazy(() => import('./recordVideo'), 'recordVideo') },
    },
  },
})
