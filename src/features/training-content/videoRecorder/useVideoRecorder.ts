/*
 * Drives the shared capture service for one dialog and keeps what the dialog shows, such as the
 * timer, the warning and the finished preview. A recording runs from `start` to `finish`, which
 * hands it to `onRecorded` and either shows a preview or closes the recorder. Hiding the dialog
 * goes through the watcher on `open`, which closes an idle recorder and keeps a busy one. `close`
 * tears the service down, so a recording that still runs is lost. The service holds one callback
 * for each event, so the latest recorder gets them.
 */
import { computed, onScopeDispose, type Ref, ref, shallowRef, watch } from 'vue'
import { useUnsavedWork } from '@/framework/records/lifeCycle/unsavedWork'
import { attempt, useAttempt } from '@/ui/attempt'
import { clock } from '@/ui/clock'
import { events } from '@/ui/events'
import { t } from '@/ui/translate'
import { type CaptureMode, fileSize, minutesAndSeconds } from './capture'
import { type Recording, screenCaptureService as capture } from './screenCaptureService'

interface Options {
  /** The dialog is shown. Hidden while it records, it goes on. */
  open: Ref<boolean>
  /** Hands the recording over and closes, rather than showing it. */
  autoDeliver: boolean
  onRecorded(recording: Recording): void
  onClosed(): void
}

/** The recording that a dialog makes, from its sources to the finished file. */
export function useVideoRecorder({ open, autoDeliver, onRecorded, onClosed }: Options) {
  const timer = ref('00:00')
  const hiddenWarning = ref(false)
  const finished = shallowRef<{ previewUrl: string; fileMeta: string }>()
  // The mode at the start of the recording. It stays when the service changes its own, and tells
  // whether the picture is drawn.
  const recordingMode = ref<CaptureMode>()
  const asking = useAttempt()
  const finishing = useAttempt()
  let stopTimer = () => {}
  let isClosed = false

  const isBusy = computed(() => capture.isRecording() || capture.isPaused())
  const hasSource = computed(() => capture.hasCamera() || capture.hasScreen())
  const canStart = computed(
    () => hasSource.value && !isBusy.value && !asking.isRunning.value && !finishing.isRunning.value,
  )

  function isAvailable(mode: CaptureMode): boolean {
    // `camera` needs no screen and `screen` needs no camera; `bubble` passes neither exception and
    // needs both.
    const isOn = (mode === 'screen' || capture.hasCamera()) && (mode === 'camera' || capture.hasScreen())
    // Only a drawn picture can change while it is recorded.
    return isOn && (!isBusy.value || recordingMode.value === 'bubble' || mode === recordingMode.value)
  }

  function toggle(isOn: boolean, disable: () => void, enable: () => Promise<unknown>): void {
    // Sources stay as they are during a recording, and while the browser still asks for one.
    if (isBusy.value || asking.isRunning.value) return
    if (isOn) disable()
    // Who refuses knows it.
    else void asking.run(() => enable().catch(() => {}))
  }

  function releasePreview(): void {
    // The address keeps the whole video in memory until it is revoked.
    if (finished.value) URL.revokeObjectURL(finished.value.previewUrl)
    finished.value = undefined
  }

  function endWatching(): void {
    stopTimer()
    capture.offVisibilityHidden()
    hiddenWarning.value = false
  }

  function followPage(isHidden: boolean): void {
    // Pausing keeps the time without new pictures out of the recording and the timer.
    if (isHidden) capture.pause()
    else capture.resume()
    hiddenWarning.value = isHidden
  }

  function start(): void {
    if (!canStart.value) return
    releasePreview()
    capture.startRecording()
    recordingMode.value = capture.getMode()
    const showTime = () => {
      timer.value = minutesAndSeconds(capture.elapsedMs())
      // Whoever records another window is not idle: signing them out would lose the recording.
      if (capture.isRecording()) events.emit('activity')
    }
    // Shows the new time at once, rather than the old one for another 250 ms.
    showTime()
    stopTimer = clock.every(250, showTime)
    // A hidden page draws nothing.
    if (capture.usesCanvas()) capture.onVisibilityHidden(followPage)
    // Has to follow `startRecording`: the watcher below closes a recorder that is hidden while
    // idle, but opens the control window for one that records.
    if (!autoDeliver && capture.isPipSupported()) open.value = false
  }

  async function finish(): Promise<void> {
    endWatching()
    capture.closePip()
    const recording = await capture.stopRecording(`recording-${clock.now()}`)
    // The recorder may have been closed during the wait. A preview made then would never be
    // released, but the recording is still handed over.
    if (!isClosed && !autoDeliver) {
      const { blob, durationSeconds } = recording
      const length = minutesAndSeconds(durationSeconds * 1000)
      const fileMeta = [fileSize(blob.size), length].filter(Boolean).join(' · ')
      finished.value = { previewUrl: URL.createObjectURL(blob), fileMeta }
      open.value = true
    }
    onRecorded(recording)
    if (autoDeliver) close()
  }
  // Does nothing once the recording has been taken, so stopping twice delivers once.
  const stop = () => void (isBusy.value && finishing.run(finish))

  function openControls(): Promise<unknown> {
    return capture.openControlPip({
      labels: {
        reopen: t('VIDEORECORDER.PIP.REOPEN'),
        stop: t('VIDEORECORDER.STOP_RECORDING'),
        rec: t('VIDEORECORDER.STATUS.REC'),
        recording: t('VIDEORECORDER.PIP.RECORDING'),
      },
      onReopen() {
        open.value = true
        window.focus()
      },
      onStop: stop,
      // Without the small window the dialog has to come back, as long as something is being
      // recorded.
      onClose: () => void (isBusy.value && (open.value = true)),
    })
  }

  function close(): void {
    if (isClosed) return
    // Set first, because setting `open` below runs the watcher, which may call `close` again.
    isClosed = true
    endWatching()
    releasePreview()
    capture.teardown()
    open.value = false
    onClosed()
  }

  // Runs inside the assignment to `open`, so a form's recorder that is busy is shown again before
  // the caller goes on. One that is neither recording nor finishing is closed for good.
  watch(
    open,
    (isOpen) => {
      if (isOpen) return
      if (!isBusy.value && !finishing.isRunning.value) close()
      else if (autoDeliver) open.value = true
      // Without the small window, the page's header leads back.
      else if (capture.isPipSupported()) openControls().catch(() => {})
    },
    { flush: 'sync' },
  )
  onScopeDispose(close)

  capture.onScreenEnded(() => {
    // Asks for the mode at the start, as the service has already left `bubble` when it calls back.
    const goesOn = recordingMode.value === 'bubble' && capture.hasCamera()
    if (!goesOn) stop()
  })
  capture.onRecordingEnded(stop)

  // While the file is being made `isBusy` is false already, but the recording is not delivered
  // yet.
  const isUnsaved = () => isBusy.value || finishing.isRunning.value
  if (autoDeliver) {
    // The page that waits for the recording takes it along, after a question.
    useUnsavedWork(isUnsaved)
    onScopeDispose(events.on('state-change-start', close))
  } else {
    // Cancelling this event makes the browser ask before it leaves the page.
    const askToStay = (event: Event) => void (isUnsaved() && event.preventDefault())
    window.addEventListener('beforeunload', askToStay)
    onScopeDispose(() => window.removeEventListener('beforeunload', askToStay))
  }

  return {
    timer,
    hiddenWarning,
    finished,
    isBusy,
    hasSource,
    canStart,
    isAsking: asking.isRunning,
    isFinishing: finishing.isRunning,
    isAvailable,
    toggleCamera: () => toggle(capture.hasCamera(), capture.disableCamera, capture.enableCamera),
    toggleScreen: () => toggle(capture.hasScreen(), capture.disableScreen, capture.enableScreen),
    chooseMode: (mode: CaptureMode) => isAvailable(mode) && capture.setMode(mode),
    toggleRecording: () => (isBusy.value ? stop() : attempt(start)),
    stop,
    // What hiding means is left to the watcher: the recorder closes, stays in view or moves to the
    // small window.
    minimize: () => void (open.value = false),
  }
}
