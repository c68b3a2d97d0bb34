/*
 * Gives a video element its address and fetches a new one when that fails. load asks the server,
 * falls back to the address stored with the video, and sets src or leaves the stream to hls.js.
 * replace decides whether a failure is worth another load. isStopped is checked after the request
 * and after the import, so a late answer gives a stopped element no address.
 */
import { rest } from '@/core/http/myrest'
import { clock } from '@/ui/clock'
import type { VideoResource } from '../onlineTraining'
import { type Trainee, traineeAddresses } from '../trainee'
import { mayFetchAgain } from './playback'

interface VideoPlaybackUrl {
  url?: string
  /** It stops working after a while. */
  expiring?: boolean
  mediaType?: string
}

const streamTypes = /^application\/(vnd\.apple\.|x-)mpegurl$/i

interface Options {
  video: VideoResource
  trainee: Trainee
  /** The author sees the address that is being typed, and not the stored one. */
  isPreview: boolean
  element: HTMLVideoElement
  /** Before another address replaces one that failed. */
  onReplaced(): void
}

/** Gives a video element the address that the server hands out for a video. */
export function fileSource({ video, trainee, isPreview, element, onReplaced }: Options) {
  let isStopped = false
  let isFetching = false
  let expiring = false
  // Minus infinity lets the first failure pass the minimum gap between two fetches.
  let lastAt = -Infinity
  // Replacements since the video last played; "playing" sets it back to 0, so only failures in a
  // row use up the limit.
  let count = 0
  let closeStream = () => {}

  async function playStream(url: string): Promise<void> {
    const { default: Hls } = await import('hls.js')
    if (isStopped) return
    if (!Hls.isSupported()) return void (element.src = url)
    const stream = new Hls()
    closeStream = () => stream.destroy()
    stream.on(Hls.Events.ERROR, (_name, { fatal }) => {
      // hls.js goes on by itself after other errors. A fatal one is passed on as the element's own
      // error event, so listeners need to know only one kind of failure.
      if (fatal) element.dispatchEvent(new Event('error'))
    })
    stream.loadSource(url)
    stream.attachMedia(element)
  }

  async function askForUrl(): Promise<VideoPlaybackUrl> {
    const call = { method: 'GET', ...traineeAddresses(trainee).playbackUrl(video._id!) } as const
    const answer = isPreview
      ? undefined
      : await rest<VideoPlaybackUrl | null>({ ...call, cacheable: false }).catch(() => null)
    // The stored address carries no expiring flag, so replace returns false when it fails.
    return answer?.url ? answer : { url: video.url }
  }

  async function load(): Promise<void> {
    if (isFetching) return
    isFetching = true
    const { url = '', mediaType = '', ...answer } = await askForUrl()
    isFetching = false
    if (isStopped) return
    expiring = !!answer.expiring
    // The former stream must let go of the element before another source is attached.
    closeStream()
    const isStream = streamTypes.test(mediaType) || /\.m3u8($|[?#])/i.test(url)
    if (!isStream || element.canPlayType('application/vnd.apple.mpegurl')) element.src = url
    else await playStream(url).catch(() => element.dispatchEvent(new Event('error')))
  }

  const onPlaying = () => void (count = 0)
  /** False when the failure stays. */
  function replace(): boolean {
    if (!mayFetchAgain({ expiring, lastAt, count }, clock.now())) return false
    lastAt = clock.now()
    count++
    onReplaced()
    void load()
    return true
  }
  element.addEventListener('playing', onPlaying)

  return {
    load,
    replace,
    stop() {
      isStopped = true
      element.removeEventListener('playing', onPlaying)
      closeStream()
      element.removeAttribute('src')
      // Taking away src doesn't end a running download; load() resets the element and does.
      element.load()
    },
  }
}
