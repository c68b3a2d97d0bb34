/*
 * Opens a picture-in-picture window with buttons to reopen and to stop, and a stage that shows the
 * camera or a placeholder. The content is built by hand in the new window's own document, and
 * sizes reach the style sheet as `--pip-` properties on its root. `show` switches between camera
 * and placeholder, and the callers learn of clicks and of the closing through the options.
 */
import { clock } from '@/ui/clock'
import { fittingSize } from './capture'

/**
 * Declared here with just the part that is used.
 */
interface PictureInPicture {
  requestWindow(options: {
    width: number
    height: number
    preferInitialWindowPlacement: boolean
  }): Promise<Window>
}

declare global {
  interface Window {
    /**
     * Optional because not every browser has it; `openControlWindow` takes it for granted, so
     * support has to be checked before the call.
     */
    documentPictureInPicture?: PictureInPicture
  }
}

export interface ControlWindowOptions {
  labels?: { reopen?: string; stop?: string; rec?: string; recording?: string }
  onReopen?(): void
  onStop?(): void
  onClose?(): void
}

export interface ControlWindow {
  readonly window: Window
  /** Shows the camera, or without one that something is recorded. */
  show(camera: MediaStream | undefined): void
}

/** Longer than this nobody waits for the style sheet. */
const stylesDue = 150

/**
 * Settles on load, on error or when the time is up, whichever comes first, and never rejects:
 * without styles the window still opens.
 */
function loadStyles({ document }: Window): Promise<void> {
  const link = document.createElement('link')
  link.rel = 'stylesheet'
  // Made absolute from the address of the main window, because the link goes into another
  // document.
  link.href = new URL('asset/css/screen-capture-pip.css', window.location.href).href
  return new Promise((resolve) => {
    link.addEventListener('load', () => resolve())
    link.addEventListener('error', () => resolve())
    clock.after(stylesDue, resolve)
    document.head.append(link)
  })
}

/** The small window that stays above all others while the dialog is out of the way. */
export async function openControlWindow(options: ControlWindowOptions): Promise<ControlWindow> {
  const size = { width: 320, height: 260, preferInitialWindowPlacement: true }
  const pip = await window.documentPictureInPicture!.requestWindow(size)
  const { document } = pip
  const { documentElement: root, body } = document
  const { reopen = 'Open', stop = 'Stop', rec = 'REC', recording = 'RECORDING' } = options.labels ?? {}

  // The generic name gives the element its exact type, so `add` returns a real video element for
  // 'video'.
  function add<Name extends 'button' | 'div' | 'video'>(parent: Element, name: Name, id: string, text = '') {
    const element = document.createElement(name)
    element.id = id
    element.textContent = text
    parent.append(element)
    return element
  }
  document.title = recording
  root.classList.add('screen-capture-pip')
  body.classList.add('screen-capture-pip')
  const actions = add(body, 'div', 'pipActions')
  add(actions, 'button', 'pipReopen', reopen).addEventListener('click', () => options.onReopen?.())
  add(actions, 'button', 'pipStop', stop).addEventListener('click', () => options.onStop?.())
  const stage = add(body, 'div', 'pipStage')
  const video = add(stage, 'video', 'pipcam')
  // Browsers commonly refuse to start a video by itself unless it is muted.
  Object.assign(video, { muted: true, autoplay: true, playsInline: true, hidden: true })
  const placeholder = add(stage, 'div', 'pipph', recording)
  add(stage, 'div', 'pipRecBadge', `\u25CF ${rec}`)

  function layOut(): void {
    const width = Math.max(1, pip.innerWidth)
    const height = Math.max(1, pip.innerHeight)
    // What the buttons leave free. In a window of 320 by 260 with buttons 40 high, the stage gets
    // 220, and a 16:9 picture is shown at 320 by 180.
    const stageHeight = Math.max(1, height - actions.offsetHeight)
    const lengths: Record<string, number> = { w: width, h: height, 'stage-h': stageHeight }
    if (!video.hidden) {
      // The size of a video is 0 until its metadata has arrived; 16:9 stands in until
      // `loadedmetadata` lays out again.
      const picture = { width: video.videoWidth || 16, height: video.videoHeight || 9 }
      const shown = fittingSize(picture, { width, height: stageHeight })
      Object.assign(lengths, { 'video-w': shown.width, 'video-h': shown.height })
    }
    for (const [name, length] of Object.entries(lengths))
      root.style.setProperty(`--pip-${name}`, `${length}px`)
  }
  video.addEventListener('loadedmetadata', layOut)
  pip.addEventListener('resize', layOut)
  // Lets go of the camera stream without stopping it, as its tracks belong to the caller.
  pip.addEventListener('pagehide', () => {
    pip.removeEventListener('resize', layOut)
    video.srcObject = null
    options.onClose?.()
  })

  // Awaited before the window is handed out, so that the first `show` measures the buttons with
  // their styles if these arrive in time.
  await loadStyles(pip)
  return {
    window: pip,
    show(camera) {
      // Assigning the same stream again would make the video load anew, so it is only set when it
      // differs.
      if (video.srcObject !== (camera ?? null)) video.srcObject = camera ?? null
      video.hidden = !camera
      placeholder.hidden = !!camera
      // Comes after `hidden` is set, because the video's size is worked out only while it is
      // visible.
      layOut()
    },
  }
}
