/*
 * Lets a platform's player in a frame be used like a video element. Commands leave through
 * postMessage; replies come in through onFrameMessage, are translated by the receive of the
 * subclass, and reach the base class's "on" methods, which update the kept state and dispatch the
 * matching events. The getters answer from that state without asking the frame, so it is as fresh
 * as the last message or setter. destroy must be called at the end, or the window keeps its
 * listener.
 */
import { clock } from '@/ui/clock'
import {
  listeningMessage,
  parsed,
  readYouTubeMessage,
  vimeoOrigins,
  youTubeEnded,
  youTubeOrigins,
} from './platforms'

/** What the player needs of whatever plays: a video element has it, and so have the platforms' frames here. */
export type Media = EventTarget &
  Pick<
    HTMLMediaElement,
    'currentTime' | 'duration' | 'paused' | 'ended' | 'muted' | 'volume' | 'playbackRate' | 'play' | 'pause'
  >

/** Listens to the messages of one frame; the answer stops it. */
export function onFrameMessage(
  frame: HTMLIFrameElement,
  origins: readonly string[],
  listener: (data: unknown) => void,
): () => void {
  const receive = ({ source, origin, data }: MessageEvent) => {
    // The source tells apart several frames of one platform; the origin makes sure that the frame
    // still shows the platform's page.
    if (source === frame.contentWindow && origins.includes(origin)) listener(data)
  }
  window.addEventListener('message', receive)
  return () => window.removeEventListener('message', receive)
}

/** A platform's player in a frame, with the properties and events of a video element. */
export abstract class FrameMedia extends EventTarget implements Media {
  /**
   * Not a number until the frame tells the length, as with a video element.
   */
  duration = NaN
  paused = true
  ended = false
  protected time = 0
  /**
   * Clock time in milliseconds of the last report of a position, or of the start of playing;
   * onTime measures from it how far the video can have come.
   */
  private toldAt = 0
  protected level = 1
  protected isMuted = false
  protected rate = 1
  private readonly stopListening: () => void
  /**
   * Set while a play() waits for the frame: onPlaying resolves it, onRefused rejects it.
   */
  private starting?: { resolve(): void; reject(reason: Error): void }

  constructor(
    protected readonly frame: HTMLIFrameElement,
    origins: readonly string[],
  ) {
    super()
    // Fields of the subclass have no values yet at this point. Messages arrive as later tasks, so
    // receive runs only after the constructors are done.
    this.stopListening = onFrameMessage(frame, origins, (data) => this.receive(data))
  }

  protected abstract receive(data: unknown): void
  protected abstract command(name: 'play' | 'pause'): void
  protected abstract seek(time: number): void
  protected abstract changeSound(): void
  protected abstract changeRate(rate: number): void

  /** No origin: the frame may still be loading, and nothing said to it is secret. */
  protected post(message: string | object): void {
    this.frame.contentWindow?.postMessage(message, '*')
  }

  protected tell(...names: string[]): void {
    for (const name of names) this.dispatchEvent(new Event(name))
  }

  protected onDuration(duration: number | undefined): void {
    if (!duration || duration === this.duration) return
    // NaN > 0 is false, so the first usable length also brings "loadedmetadata"; later ones bring
    // only "durationchange".
    const isFirst = !(this.duration > 0)
    this.duration = duration
    this.tell('durationchange')
    if (isFirst) this.tell('loadedmetadata')
  }

  protected onTime(time: number | undefined): void {
    if (time === undefined) return
    // With 1 s since the last report at 10 s, up to 13 s passes as playing, and 14 s counts as a
    // jump. While paused nothing is played, so more than 2 s forward is one.
    const played = this.paused ? 0 : (clock.now() - this.toldAt) / 1000
    // The platform or a media key has moved the video, of which the frame says nothing.
    const isMoved = time - this.time > played + 2
    // Comes before the return below, so a report of the same time also moves the point from which
    // playing is measured.
    this.toldAt = clock.now()
    if (time === this.time) return
    this.time = time
    if (isMoved) this.tell('seeking', 'seeked')
    this.tell('timeupdate')
  }

  protected onPlaying(): void {
    this.starting?.resolve()
    this.starting = undefined
    if (!this.paused) return
    // Without this the length of the pause would count as played time, and a jump during it could
    // go unnoticed.
    this.toldAt = clock.now()
    this.paused = false
    this.ended = false
    this.tell('play', 'playing')
  }

  protected onPaused(hasEnded = false): void {
    if (!this.paused) {
      this.paused = true
      this.tell('pause')
    }
    // An end reported after a pause still brings "ended", but a repeated one doesn't until
    // onPlaying has cleared the flag.
    if (!hasEnded || this.ended) return
    this.ended = true
    this.tell('ended')
  }

  protected onRefused(): void {
    this.starting?.reject(new Error('The browser keeps the frame from playing'))
    this.starting = undefined
  }

  protected onSound(level: number | undefined, isMuted: boolean | undefined): void {
    if (level !== undefined) this.level = level
    if (isMuted !== undefined) this.isMuted = isMuted
    this.tell('volumechange')
  }

  protected onRate(rate: number | undefined): void {
    if (rate === undefined || rate === this.rate) return
    this.rate = rate
    this.tell('ratechange')
  }

  get currentTime(): number {
    return this.time
  }
  set currentTime(time: number) {
    // Kept at once: a reader gets the new time before the frame answers, and the frame's next
    // report isn't taken for a jump of its own.
    this.time = time
    this.seek(time)
    this.tell('seeking', 'seeked')
  }

  get muted(): boolean {
    return this.isMuted
  }
  set muted(isMuted: boolean) {
    this.isMuted = isMuted
    this.changeSound()
    this.tell('volumechange')
  }

  get volume(): number {
    return this.level
  }
  set volume(level: number) {
    this.level = level
    this.changeSound()
    this.tell('volumechange')
  }

  get playbackRate(): number {
    return this.rate
  }
  set playbackRate(rate: number) {
    this.rate = rate
    this.changeRate(rate)
  }

  play(): Promise<void> {
    this.command('play')
    // Sending the command proves nothing, as the browser may refuse it; the promise waits for the
    // frame's report unless the video already plays.
    return this.paused
      ? new Promise((resolve, reject) => (this.starting = { resolve, reject }))
      : Promise.resolve()
  }

  pause(): void {
    // paused changes only when the frame reports it, through onPaused.
    this.command('pause')
  }

  destroy(): void {
    this.stopListening()
  }
}

const youTubePlaying = 1
const youTubePaused = 2
const youTubeEvents = ['onReady', 'onStateChange', 'onError', 'onAutoplayBlocked']

export class YouTubeMedia extends FrameMedia {
  private stopAsking = () => {}
  private isReady = false
  private hasStarted = false
  /** A seek would start a video that hasn't begun, so it waits. */
  private firstTime?: number

  constructor(frame: HTMLIFrameElement) {
    super(frame, youTubeOrigins)
    // The frame may not listen yet when the first request is sent, so it is repeated every 250 ms
    // until a message with an event arrives.
    this.stopAsking = clock.every(250, () => this.post(listeningMessage(clock.now())))
  }

  private call(func: string, ...args: unknown[]): void {
    this.post(JSON.stringify({ event: 'command', func, args, id: 1, channel: 'widget' }))
  }

  protected receive(data: unknown): void {
    const message = readYouTubeMessage(data)
    if (!message) return
    const { event, info } = message
    if (event && !this.isReady) {
      this.isReady = true
      this.stopAsking()
      for (const name of youTubeEvents) this.call('addEventListener', name)
      // The length may be known only once it plays.
      this.tell('canplay')
    }
    if (event === 'onError') this.tell('error')
    if (event === 'onAutoplayBlocked') this.onRefused()
    this.onDuration(info.duration)
    // While a position waits for the start, the frame's reports would overwrite it with the
    // frame's own time.
    if (this.firstTime === undefined) this.onTime(info.currentTime)
    this.onRate(info.playbackRate)
    // YouTube counts volume from 0 to 100, this class from 0 to 1: 50 becomes 0.5, and changeSound
    // turns it back.
    if (info.volume !== undefined || info.muted !== undefined)
      this.onSound(info.volume === undefined ? undefined : info.volume / 100, info.muted)
    if (info.playerState === youTubePlaying) {
      // Runs before onPlaying, so the waiting seek is sent before listeners hear of "play".
      this.begin()
      this.onPlaying()
    }
    if (info.playerState === youTubePaused) this.onPaused()
    if (info.playerState === youTubeEnded) this.onPaused(true)
  }

  protected command(name: 'play' | 'pause'): void {
    this.call(`${name}Video`)
  }
  protected seek(time: number): void {
    if (this.hasStarted) this.call('seekTo', time, true)
    else this.firstTime = time
  }
  private begin(): void {
    // Must be set before the seek below, which would otherwise only store the time again.
    this.hasStarted = true
    if (this.firstTime !== undefined) this.seek(this.firstTime)
    this.firstTime = undefined
  }
  protected changeSound(): void {
    this.call(this.isMuted ? 'mute' : 'unMute')
    this.call('setVolume', Math.round(this.level * 100))
  }
  protected changeRate(rate: number): void {
    this.call('setPlaybackRate', rate)
  }

  override destroy(): void {
    // A frame that never answered would be asked on and on.
    this.stopAsking()
    super.destroy()
  }
}

const vimeoEvents = ['play', 'pause', 'ended', 'timeupdate', 'durationchange', 'volumechange', 'error']

interface VimeoMessage {
  event?: string
  method?: string
  value?: unknown
  data?: { seconds?: number; duration?: number; volume?: number; playbackRate?: number; method?: string }
}

export class VimeoMedia extends FrameMedia {
  constructor(frame: HTMLIFrameElement) {
    super(frame, vimeoOrigins)
  }

  private call(method: string, value?: unknown): void {
    this.post({ method, value })
  }

  protected receive(message: unknown): void {
    // Anything unreadable becomes an empty object, which matches none of the cases below.
    const { event, method, value, data = {} } = (parsed(message) ?? {}) as VimeoMessage
    if (event === 'ready') {
      for (const name of [...vimeoEvents, 'playbackratechange']) this.call('addEventListener', name)
      // The answer comes back as a message with the same method name and the length as its value.
      this.call('getDuration')
    }
    if (method === 'getDuration') this.onDuration(Number(value))
    this.onDuration(data.duration)
    // The position is taken before the state, so at the end "timeupdate" comes before "ended".
    this.onTime(data.seconds)
    if (event === 'play') this.onPlaying()
    if (event === 'pause') this.onPaused()
    if (event === 'ended') this.onPaused(true)
    if (event === 'volumechange') this.onSound(data.volume, undefined)
    if (event === 'playbackratechange') this.onRate(data.playbackRate)
    if (event === 'error') {
      // A failed play rejects the waiting promise. Failures of other methods are passed over, and
      // only an error without a method counts as one of the whole player.
      if (data.method === 'play') this.onRefused()
      else if (!data.method) this.tell('error')
    }
  }

  protected command(name: 'play' | 'pause'): void {
    this.call(name)
  }
  protected seek(time: number): void {
    this.call('setCurrentTime', time)
  }
  protected changeSound(): void {
    this.call('setMuted', this.isMuted)
    this.call('setVolume', this.level)
  }
  protected changeRate(rate: number): void {
    this.call('setPlaybackRate', rate)
  }
}
