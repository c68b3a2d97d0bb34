import { clock } from '@/ui/clock'
import { events } from '@/ui/events'
import type { Media } from './frameMedia'
import { correctedTime, effectiveEnd, isAtEnd, type Playback, type Watched } from './playback'
import { storedPosition } from './storedPosition'

declare module '@/ui/events' {
  interface AppEvents {
    /** A video starts; its id says which one may go on. */
    'pause-all-videos-except': string
  }
}

interface Options {
  playback: Playback
  videoId: string
  /** An author looks at the video: no limits, no stored position, no completion. */
  isFree: boolean
  onStarted(): void
  /** The video, or its range, was watched to the end. */
  onWatched(): void
  /** In seconds. */
  onDuration(duration: number): void
}

const saveEvery = 2000

/** Keeps a trainee from skipping, remembers where they are and notices the end. */
export function watchPlayback(media: Media, options: Options) {
  const { playback, videoId, isFree, onStarted, onWatched, onDuration } = options
  const position = storedPosition(playback)
  const stored = isFree ? undefined : position.load()
  /** Where the next source begins. */
  let nextTime = stored || playback.start
  let furthest = isFree ? Infinity : Math.max(playback.start, stored ?? 0)
  let savedAt = 0
  let isWatched = false

  const end = () => effectiveEnd(playback, media.duration)
  function limits(): Watched {
    if (isFree) return { start: 0, furthest, end: Infinity }
    const last = end() || Infinity
    // The video may have become shorter than its range.
    return { start: Math.min(playback.start, last), furthest, end: last }
  }

  function save(): void {
    if (isFree || isWatched || !(media.currentTime < end()) || isAtEnd(media.currentTime, end())) return
    savedAt = clock.now()
    position.save(media.currentTime)
  }

  function finish(): void {
    if (isFree || isWatched) return
    isWatched = true
    onWatched()
  }

  const isRangeOver = () => !isFree && playback.isRanged && isAtEnd(media.currentTime, end())

  /** A range ends here every time that it is watched. True when it has. */
  function endsRange(): boolean {
    if (!isRangeOver()) return false
    if (!media.paused) media.pause()
    // Players land a little beside where they are sent.
    if (Math.abs(media.currentTime - end()) > 0.02) media.currentTime = end()
    finish()
    return true
  }

  const listeners: Record<string, () => void> = {
    loadedmetadata() {
      if (nextTime > 0 && nextTime < media.duration) media.currentTime = nextTime
    },
    play() {
      // A platform's player is still on its way to where it was sent.
      savedAt = clock.now()
      if (isRangeOver()) media.currentTime = limits().start
      onStarted()
      events.emit('pause-all-videos-except', videoId)
    },
    timeupdate() {
      if (media.paused) return
      // Whoever watches is not idle: signing them out would end the training.
      events.emit('activity')
      if (isFree || (media as Partial<HTMLMediaElement>).seeking) return
      furthest = Math.max(furthest, media.currentTime)
      if (!endsRange() && clock.now() - savedAt >= saveEvery) save()
    },
    seeking() {
      const allowed = isFree ? undefined : correctedTime(media.currentTime, limits())
      if (allowed !== undefined) media.currentTime = allowed
    },
    seeked: () => void endsRange(),
    pause: () => void (endsRange() || save()),
    ended: finish,
    ratechange() {
      if (media.playbackRate !== 1) media.playbackRate = 1
    },
    durationchange() {
      if (media.duration > 0 && media.duration < Infinity) onDuration(media.duration)
    },
  }
  for (const [name, listener] of Object.entries(listeners)) media.addEventListener(name, listener)
  const stopOthers = events.on('pause-all-videos-except', (id) => {
    if (id !== videoId && !media.paused) media.pause()
  })

  return {
    /** Between what the user may move. */
    limits,
    /** The next source goes on from here. */
    continueAt: (time: number) => void (nextTime = time),
    stop() {
      save()
      stopOthers()
      for (const [name, listener] of Object.entries(listeners)) media.removeEventListener(name, listener)
    },
  }
}

/** Browsers refuse sound before the user has touched the page. */
export async function startPlaying(media: Media): Promise<void> {
  try {
    await media.play()
  } catch (refusal) {
    // Paused again, or given another source, before it had begun.
    if ((refusal as Error).name === 'AbortError') return
    media.muted = true
    // Refused again, the video waits for the user.
    await Promise.resolve(media.play()).catch(() => {})
  }
}
