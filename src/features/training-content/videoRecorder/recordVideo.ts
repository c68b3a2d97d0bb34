import { reactive } from 'vue'
import { openDialog } from '@/ui/dialogs/dialogs'
import { saveFile } from '@/ui/files/saveFile'
import { myalert } from '@/ui/messages/myalert'
import { t } from '@/ui/translate'
import { type CaptureMode, captureModes } from './capture'
import type { Recording } from './screenCaptureService'
import VideoRecorder from './VideoRecorder.vue'

interface RecorderOptions {
  modeOptions: readonly CaptureMode[]
  kicker?: string
  autoDeliver?: boolean
  onRecorded(recording: Recording): void
}

/** The page has one recorder, which may be hidden while it records. */
let current: { open: boolean } | undefined

async function openRecorder(options: RecorderOptions): Promise<void> {
  const props = reactive({
    ...options,
    open: true,
    'onUpdate:open': (isOpen: boolean) => void (props.open = isOpen),
  })
  current = props
  await openDialog(VideoRecorder, props)
  current = undefined
}

/** Records for somebody to download, or shows the recorder that is at work already. */
export async function openTeamRecorder(): Promise<void> {
  if (current) current.open = true
  else await openRecorder({ modeOptions: captureModes, onRecorded: ({ file }) => saveFile(file) })
}

/**
 * Records a video for the form that asks, which gets it as soon as the recording stops; nothing when the user gave up.
 *
 * @example const recording = await recordVideo({ modes: ['camera'], kicker: 'VIDEORECORDER.KICKER_LMS' })
 */
export async function recordVideo(options: {
  modes: readonly CaptureMode[]
  kicker: string
}): Promise<Recording | undefined> {
  if (current) {
    current.open = true
    myalert('pop-warning', t('VIDEORECORDER.STILL_RECORDING'))
    return undefined
  }
  let recorded: Recording | undefined
  await openRecorder({
    modeOptions: options.modes,
    kicker: options.kicker,
    autoDeliver: true,
    onRecorded: (recording) => (recorded = recording),
  })
  return recorded
}
