/*
 * Replaces the browser's capture interfaces with small objects for tests, which grant at once and
 * record a fixed word. `fakeMedia` makes new streams and installs them, and the latest recorder
 * and screen are remembered for `recordedTracks` and `endSharing`. `vi.unstubAllGlobals` takes
 * back the globals, while what is set on `navigator` and the prototypes stays until the next call.
 */
import { vi } from 'vitest'

class Track extends EventTarget {
  readyState = 'live'
  constructor(
    readonly kind: 'audio' | 'video',
    readonly name: string,
  ) {
    super()
  }
  /**
   * Sends no `ended` event, just as a real track that is stopped by code.
   */
  stop = () => void (this.readyState = 'ended')
  getSettings = () => ({ displaySurface: 'window' })
}

class Stream {
  constructor(readonly tracks: Track[]) {}
  getTracks = () => this.tracks
  getAudioTracks = () => this.tracks.filter(({ kind }) => kind === 'audio')
  getVideoTracks = () => this.tracks.filter(({ kind }) => kind === 'video')
}

export class FakeRecorder extends EventTarget {
  static last: FakeRecorder
  /**
   * Refuses the types with codecs, so `recordStream` has to go on to the last of its list.
   */
  static isTypeSupported = (type: string) => type === 'video/webm'
  state = 'inactive'
  constructor(readonly stream: Stream) {
    super()
    FakeRecorder.last = this
  }
  start = () => void (this.state = 'recording')
  pause = () => void (this.state = 'paused')
  resume = () => void (this.state = 'recording')
  stop() {
    // Data comes before `stop`, as in a browser: `recordStream` puts its chunks together once
    // `stop` has arrived.
    this.state = 'inactive'
    this.dispatchEvent(Object.assign(new Event('dataavailable'), { data: new Blob(['video']) }))
    this.dispatchEvent(new Event('stop'))
  }
}

const streamOf = (name: string, kinds: Track['kind'][] = ['video', 'audio']) =>
  new Stream(kinds.map((kind) => new Track(kind, name)))

let screen: Stream

/** A camera and a screen that are granted at once, each with sound. */
export function fakeMedia(): { camera: Stream } {
  const camera = streamOf('camera')
  screen = streamOf('screen')
  vi.stubGlobal('MediaRecorder', FakeRecorder)
  vi.stubGlobal('MediaStream', Stream)
  // Never calls back, so nothing is drawn and an empty context is enough.
  vi.stubGlobal('requestAnimationFrame', () => 1)
  const mediaDevices = { getUserMedia: async () => camera, getDisplayMedia: async () => screen }
  Object.defineProperty(navigator, 'mediaDevices', { configurable: true, value: mediaDevices })
  // A plain property takes the fake streams, which the real one would refuse.
  Object.defineProperty(HTMLMediaElement.prototype, 'srcObject', { configurable: true, writable: true })
  Object.assign(HTMLMediaElement.prototype, { play: async () => {} })
  Object.assign(HTMLCanvasElement.prototype, {
    getContext: () => ({}),
    captureStream: () => streamOf('canvas', ['video']),
  })
  return { camera }
}

/** The user presses the browser's own button. */
export const endSharing = () => screen.getVideoTracks()[0]!.dispatchEvent(new Event('ended'))

/** What the last recording was made of. */
export const recordedTracks = () => FakeRecorder.last.stream.tracks.map(({ kind, name }) => `${name} ${kind}`)
