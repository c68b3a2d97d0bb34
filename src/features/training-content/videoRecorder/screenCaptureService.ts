/*
 * Holds the camera and screen streams, draws them together where needed, records the result and
 * runs the small control window, all as one instance for the page. Sources enter through `play`,
 * which stops the stream it replaces and keeps the drawing loop going or ends it; the enabling and
 * disabling functions then choose sound and mode. `startRecording` makes one stream of that state,
 * and `stopRecording` takes the recorder out of `running` and builds the file. `teardown` drops
 * sources, callbacks, recording and window, but keeps the chosen capture height.
 */
import { shallowReactive } from 'vue'
import { clock } from '@/ui/clock'
import { probeFileDurationSeconds } from '../videoResource/videoResourceDurationService'
import { type CaptureMode, frameRates, type Size } from './capture'
import { type ControlWindow, type ControlWindowOptions, openControlWindow } from './controlWindow'
import { drawFrame } from './drawFrame'
import { isSupported, recordingPhase } from './recording'
import { recordStream, type StreamRecorder } from './streamRecorder'

export interface RecordingMetadata {
  captureMode: Uppercase<CaptureMode> | null
  bubbleEnabled: boolean
  microphoneEnabled: boolean
  maxCaptureHeight: number
  /**
   * The size asked of the sources and given to the canvas, 1280 by 720 by default; a source
   * recorded directly may deliver less.
   */
  capturedWidth: number
  capturedHeight: number
  mimeType: string | null
}

export interface Recording {
  blob: Blob
  file: File
  /** Null where it can't be read from the file. */
  durationSeconds: number
  metadata: RecordingMetadata
}

interface Surface {
  canvas: HTMLCanvasElement
  context: CanvasRenderingContext2D
  videos: { camera: HTMLVideoElement; screen: HTMLVideoElement }
}

/** What screens show of it. */
const state = shallowReactive<{
  camera?: MediaStream
  screen?: MediaStream
  mode?: CaptureMode
  displaySurface?: string
}>({})

let captureHeight = 720
let surface: Surface | undefined
let sound: MediaStreamTrack | undefined
/**
 * Set from `startRecording` to `takeRecording`. Its identity tells whether an event still belongs
 * to the present recording.
 */
let running: { recorder: StreamRecorder; mode?: CaptureMode } | undefined
let startedAt = 0
/**
 * Milliseconds from before the latest `resume`; the stretch since `startedAt` is added only while
 * the phase is `recording`.
 */
let recordedBefore = 0
let nextFrame = 0
let controls: ControlWindow | undefined
/**
 * The request for a control window that is still being answered. `closePip` empties it to show
 * that the window is no longer wanted.
 */
let opening: Promise<ControlWindow> | undefined
let screenEnded: (() => void) | undefined
let recordingEnded: (() => void) | undefined
let stopWatchingPage: (() => void) | undefined
/** Becomes another with every `teardown`. */
let session = {}

/**
 * A height of 720 gives a width of 1280; 480 gives 853.33, which becomes 853.
 */
const getCaptureResolution = (): Size => ({
  width: Math.round((captureHeight * 16) / 9),
  height: captureHeight,
})

function makeSurface(): Surface {
  const canvas = document.createElement('canvas')
  canvas.className = 'screen-capture-recorder-canvas'
  Object.assign(canvas, getCaptureResolution())
  const video = () =>
    Object.assign(document.createElement('video'), { muted: true, playsInline: true, autoplay: true })
  return { canvas, context: canvas.getContext('2d')!, videos: { camera: video(), screen: video() } }
}
const theSurface = () => (surface ??= makeSurface())

/**
 * Starts the drawing loop anew. The pending frame is cancelled first, so a second source doesn't
 * add a second loop.
 */
function draw(): void {
  let drawnAt = 0
  const onFrame = (now: number) => {
    // Asked for before the check below, as a skipped frame would otherwise end the loop.
    nextFrame = requestAnimationFrame(onFrame)
    // The browser calls at the pace of the display. At a rate of 20, for example, a call less than
    // 50 ms after the last drawn frame is skipped.
    if (now - drawnAt < 1000 / frameRates[state.mode ?? 'screen']) return
    drawnAt = now
    const { context, videos } = theSurface()
    drawFrame(context, state.mode, videos)
  }
  cancelAnimationFrame(nextFrame)
  nextFrame = requestAnimationFrame(onFrame)
}

/**
 * Puts a stream in the place of a source, or turns the source off with `undefined`. The old tracks
 * are stopped to release the device, unless the same stream is passed again.
 */
function play(source: 'camera' | 'screen', stream: MediaStream | undefined): void {
  if (state[source] !== stream) state[source]?.getTracks().forEach((track) => track.stop())
  state[source] = stream
  const video = theSurface().videos[source]
  video.srcObject = stream ?? null
  // Without a picture there is nothing to start.
  if (stream) video.play().catch(() => {})
  if (state.camera || state.screen) draw()
  else cancelAnimationFrame(nextFrame)
}

/** An answer that comes after the recorder was closed would leave a camera on that nobody sees. */
async function granted(request: Promise<MediaStream>): Promise<MediaStream> {
  // Remembered before waiting, because `teardown` puts a new object in `session`.
  const asked = session
  const stream = await request
  if (asked === session) return stream
  stream.getTracks().forEach((track) => track.stop())
  throw new DOMException('The recorder was closed', 'AbortError')
}

function setMode(mode: CaptureMode | undefined): void {
  state.mode = mode
  refreshPip()
}

/**
 * The camera's microphone comes first. A camera without one leaves the present sound if that is
 * still live, and without a camera it is the screen's sound or none.
 */
function chooseSoundAgain(): void {
  const kept = sound?.readyState === 'live' ? sound : undefined
  if (state.camera) sound = state.camera.getAudioTracks()[0] ?? kept
  else sound = state.screen?.getAudioTracks()[0]
}

async function enableCamera(): Promise<{ hasCamera: true }> {
  const { width, height } = getCaptureResolution()
  const video = {
    width: { ideal: width, max: width },
    height: { ideal: height, max: height },
    frameRate: frameRates.camera,
  }
  play('camera', await granted(navigator.mediaDevices.getUserMedia({ video, audio: true })))
  chooseSoundAgain()
  // The first source decides the mode, and a camera that joins a screen makes it `bubble`. A mode
  // of `camera` stays.
  if (!state.mode) setMode('camera')
  else if (state.mode === 'screen' && state.screen) setMode('bubble')
  return { hasCamera: true }
}

function disableCamera(): void {
  play('camera', undefined)
  chooseSoundAgain()
  // Leaves `screen` if there is one and no mode otherwise. A recording begun as `bubble` goes on,
  // since it takes its picture from the canvas.
  if (state.mode !== 'screen') setMode(state.screen && 'screen')
}

async function enableScreen(): Promise<{ displaySurface: string }> {
  const { width, height } = getCaptureResolution()
  const video = { width: { max: width }, height: { max: height }, frameRate: frameRates.screen }
  const stream = await granted(navigator.mediaDevices.getDisplayMedia({ video, audio: true }))
  play('screen', stream)
  const [track] = stream.getVideoTracks()
  const displaySurface = track?.getSettings().displaySurface ?? 'screen'
  state.displaySurface = displaySurface
  // A microphone that was chosen already goes before the sound of the screen.
  sound ??= stream.getAudioTracks()[0]
  setMode(state.camera ? 'bubble' : 'screen')
  // Only the browser's own button ends a track with this event.
  track?.addEventListener('ended', () => {
    // A late event of a replaced stream must not turn off the present one.
    if (state.screen !== stream) return
    // Comes before the callback, which can then see what sources are left.
    disableScreen()
    screenEnded?.()
  })
  return { displaySurface }
}

function disableScreen(): void {
  play('screen', undefined)
  state.displaySurface = undefined
  chooseSoundAgain()
  if (state.mode !== 'camera') setMode(state.camera && 'camera')
}

/**
 * Gives the recorder one picture and at most one sound for the two modes with a screen, and the
 * camera's own stream for `camera`. Only the canvas follows later changes of mode; the other
 * tracks stay what they were at the start. The mode's source has to be on.
 */
function streamToRecord(): MediaStream {
  const tracks = sound ? [sound] : []
  if (state.mode === 'camera') return state.camera!
  if (state.mode === 'screen') return new MediaStream([...state.screen!.getVideoTracks(), ...tracks])
  const picture = theSurface().canvas.captureStream(frameRates.bubble)
  return new MediaStream([...picture.getVideoTracks(), ...tracks])
}

function startRecording(): { mimeType: string } {
  const recorder = recordStream(streamToRecord())
  // The mode is kept with the recorder, because `state.mode` can change before the recording is
  // stopped.
  const started = { recorder, mode: state.mode }
  running = started
  recordingPhase.value = 'recording'
  startedAt = clock.now()
  recordedBefore = 0
  // `ended` settles after an ordinary stop too, but `running` has been emptied by then. The
  // callback is therefore left for a recording that ended by itself.
  void recorder.ended.then(() => running === started && recordingEnded?.())
  return { mimeType: recorder.mimeType ?? '' }
}

const isRecording = () => recordingPhase.value === 'recording'
const isPaused = () => recordingPhase.value === 'paused'
const elapsedMs = () => recordedBefore + (isRecording() ? clock.now() - startedAt : 0)

function pause(): void {
  if (!isRecording()) return
  // Has to be read before the phase changes, as `elapsedMs` leaves out the current stretch once it
  // is `paused`.
  recordedBefore = elapsedMs()
  recordingPhase.value = 'paused'
  running?.recorder.pause()
}

function resume(): void {
  if (!isPaused()) return
  startedAt = clock.now()
  recordingPhase.value = 'recording'
  running?.recorder.resume()
}

/** Gives the running recording away. */
function takeRecording() {
  const taken = running
  // Adds the last stretch while the phase still counts it; `stopRecording` reads the sum after the
  // phase is gone.
  recordedBefore = elapsedMs()
  running = undefined
  recordingPhase.value = undefined
  return taken
}

/**
 * Takes the recording before it first waits, so a second call rejects with `not-recording` rather
 * than delivering twice. `name` comes without its extension: `talk` gives `talk.webm`.
 */
async function stopRecording(name = 'recording'): Promise<Recording> {
  const taken = takeRecording()
  if (!taken) throw new Error('not-recording')
  const { recorder } = taken
  const recorded = elapsedMs()
  // A screen that the browser has ended is no longer the mode, but it is what was recorded.
  const mode = taken.mode === 'bubble' ? state.mode : taken.mode
  // Read before waiting for the recorder, since the height may be changed again as soon as
  // `running` is empty.
  const { width, height } = getCaptureResolution()
  const metadata: RecordingMetadata = {
    captureMode: mode ? (mode.toUpperCase() as Uppercase<CaptureMode>) : null,
    bubbleEnabled: mode === 'bubble',
    microphoneEnabled: recorder.hasSound,
    maxCaptureHeight: height,
    capturedWidth: width,
    capturedHeight: height,
    mimeType: recorder.mimeType ?? null,
  }
  const blob = await recorder.stop()
  const file = new File([blob], `${name}.webm`, { type: blob.type })
  // A computer that can't keep up may write a file whose length nobody can read.
  const durationSeconds = Math.round(await probeFileDurationSeconds(file).catch(() => recorded / 1000))
  return { blob, file, durationSeconds, metadata }
}

const isPipSupported = () => 'documentPictureInPicture' in window
const isPipOpen = () => !!controls && !controls.window.closed

/**
 * Shows the camera in the control window in `bubble` mode only, and does nothing while no window
 * is open.
 */
function refreshPip(): void {
  if (isPipOpen()) controls!.show(state.mode === 'bubble' ? state.camera : undefined)
}

async function openControlPip(options: ControlWindowOptions): Promise<Window> {
  if (!isPipSupported()) throw new Error('pip-unsupported')
  // A window that is open already is used again with the options it was opened with.
  if (controls && isPipOpen()) {
    refreshPip()
    return controls.window
  }
  // Whoever asks while a window is being opened waits for the same one.
  const asked = (opening ??= openControlWindow(options))
  try {
    const opened = await asked
    // The first caller to get here stores the window and then empties `opening`. Others who waited
    // find it in `controls` and leave it open; after `closePip` it is in neither place and gets
    // closed.
    if (opening === asked) {
      controls = opened
      refreshPip()
    } else if (controls !== opened) opened.window.close() // It is no longer wanted.
    return opened.window
  } finally {
    // Also runs after a failure, so that the next request tries anew.
    if (opening === asked) opening = undefined
  }
}

function closePip(): void {
  opening = undefined
  controls?.window.close()
  controls = undefined
}

function offVisibilityHidden(): void {
  stopWatchingPage?.()
  stopWatchingPage = undefined
}

function onVisibilityHidden(callback: (hidden: boolean) => void): void {
  // There is one watcher at a time; a new callback replaces the old one.
  offVisibilityHidden()
  const tell = () => callback(document.hidden)
  document.addEventListener('visibilitychange', tell)
  stopWatchingPage = () => document.removeEventListener('visibilitychange', tell)
}

function unmountCanvas(): void {
  surface?.canvas.remove()
}

/** Camera, screen and their recording: one of each a page. What it answers is reactive. */
export const screenCaptureService = {
  SCREEN_FPS: frameRates.screen,
  CAMERA_FPS: frameRates.camera,
  BUBBLE_FPS: frameRates.bubble,

  isSupported,
  isPipSupported,

  /** Answers the height in force, which anything but a number above 0 leaves as it is. */
  setMaxCaptureHeight(wanted: unknown): number {
    const height = Math.round(Number(wanted))
    if (Number.isFinite(height) && height > 0) {
      captureHeight = height
      // The canvas keeps its size during a recording. A height set meanwhile goes into the next
      // canvas or the next call without a recording.
      if (surface && !running) Object.assign(surface.canvas, getCaptureResolution())
    }
    return captureHeight
  },
  getCaptureResolution,

  mountCanvas: (host: HTMLElement): void => host.append(theSurface().canvas),
  unmountCanvas,

  enableCamera,
  disableCamera,
  enableScreen,
  disableScreen,
  /** The user has stopped sharing with the browser's own button. */
  onScreenEnded: (callback: () => void): void => void (screenEnded = callback),

  // An undefined mode is ignored. Whether the sources of the mode are on is for the caller to
  // check.
  setMode: (mode: CaptureMode | undefined): void => void (mode && setMode(mode)),
  getMode: () => state.mode,
  hasCamera: () => !!state.camera,
  hasScreen: () => !!state.screen,
  getDisplaySurface: () => state.displaySurface,
  /** The recording is drawn, and not what a source gives. */
  usesCanvas: () => state.mode === 'bubble',

  startRecording,
  stopRecording,
  pause,
  resume,
  isRecording,
  isPaused,
  elapsedMs,
  /** A recording has lost its sources, such as a camera that was unplugged; `stopRecording` gives what there is. */
  onRecordingEnded: (callback: () => void): void => void (recordingEnded = callback),

  openControlPip,
  refreshPip,
  isPipOpen,
  closePip,

  onVisibilityHidden,
  offVisibilityHidden,

  /** Turns everything off and drops a running recording. */
  teardown(): void {
    // Goes first, so that a request still waiting in `granted` turns its stream off when the
    // answer comes.
    session = {}
    // Emptied before anything is stopped, so closing doesn't call back into the recorder that
    // closes.
    screenEnded = recordingEnded = undefined
    takeRecording()
      ?.recorder.stop()
      .catch(() => {})
    recordedBefore = 0
    // `play` would make a surface just to clear it. Without one no source can be on, as turning it
    // on makes the surface.
    if (surface) for (const source of ['camera', 'screen'] as const) play(source, undefined)
    Object.assign(state, { mode: undefined, displaySurface: undefined })
    sound = undefined
    closePip()
    offVisibilityHidden()
    unmountCanvas()
    surface = undefined
  },
}
