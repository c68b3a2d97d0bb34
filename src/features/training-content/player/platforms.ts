/** Addresses of the two video platforms. Their hosts are settings, and so part of the pages' policy. */

const {
  VITE_YOUTUBE_PLAYER: youTube,
  VITE_YOUTUBE_PRIVACY_PLAYER: youTubePrivacy,
  VITE_VIMEO_PLAYER: vimeo,
} = import.meta.env as Record<string, string>

const originOf = (address: string) => new URL(address).origin

/** Who may speak for a platform's frame. */
export const youTubeOrigins: readonly string[] = [youTube!, youTubePrivacy!].map(originOf)
export const vimeoOrigins: readonly string[] = [originOf(vimeo!)]

type Parameters = Record<string, string | number | undefined>

function addressWith(address: string, parameters: Parameters): string {
  const given = Object.entries(parameters).filter(([, value]) => value !== undefined)
  return `${address}?${given.map(([name, value]) => `${name}=${encodeURIComponent(value!)}`).join('&')}`
}

const youTubeId = (url = '') =>
  /(?:youtube(?:-nocookie)?\.com\/(?:watch\?(?:[^#]*&)?v=|embed\/)|youtu\.be\/)([^&#?/\s]+)/i.exec(url)?.[1]

/** Undefined where the address names no video. */
export function youTubeFrame(url: string | undefined, parameters: Parameters): string | undefined {
  const id = youTubeId(url)
  const shared = { rel: 0, modestbranding: 1, playsinline: 1 }
  return id && addressWith(`${youTubePrivacy}/embed/${encodeURIComponent(id)}`, { ...shared, ...parameters })
}

/** Of a video that isn't listed the address also holds a key, behind its number or as "h". */
export function vimeoFrame(url: string | undefined, parameters: Parameters): string | undefined {
  const [, id, key] = /vimeo\.com\/(?:[^?#]*?\/)??(\d+)(?:\/([\da-f]+))?(?=[/?#\s]|$)/i.exec(url ?? '') ?? []
  const h = key ?? /[?&]h=([\da-f]+)/i.exec(url ?? '')?.[1]
  const plain = { title: 0, byline: 0, portrait: 0, speed: 0, playsinline: 1 }
  return id && addressWith(`${vimeo}/video/${id}`, { h, ...plain, ...parameters })
}

/** What YouTube's frame tells of itself. */
export interface YouTubeInfo {
  playerState?: number
  currentTime?: number
  duration?: number
  muted?: boolean
  volume?: number
  playbackRate?: number
}

export interface YouTubeMessage {
  event?: string
  info: YouTubeInfo
}

/** Undefined for what is no message of the platform's players. */
export function readYouTubeMessage(data: unknown): YouTubeMessage | undefined {
  const message = parsed(data)
  if (!message) return undefined
  const { event, info } = message as { event?: string; info?: unknown }
  if (event === 'onStateChange') return { event, info: { playerState: numberOf(info) } }
  if (typeof info !== 'object' || !info) return { event, info: {} }
  const told = info as Record<string, unknown>
  return {
    event,
    info: {
      playerState: numberOf(told.playerState),
      currentTime: numberOf(told.currentTime),
      duration: numberOf(told.duration),
      volume: numberOf(told.volume),
      playbackRate: numberOf(told.playbackRate),
      muted: typeof told.muted === 'boolean' ? told.muted : undefined,
    },
  }
}

const numberOf = (value: unknown) => (typeof value === 'number' ? value : undefined)

/** Players send objects, or their JSON text. */
export function parsed(data: unknown): Record<string, unknown> | undefined {
  try {
    const value: unknown = typeof data === 'string' ? JSON.parse(data) : data
    return typeof value === 'object' && value ? (value as Record<string, unknown>) : undefined
  } catch {
    return undefined
  }
}

/** Asks YouTube's frame to tell of itself. */
export const listeningMessage = (now: number): string =>
  JSON.stringify({ event: 'listening', id: String(now), channel: 'widget' })

export const youTubeEnded = 0
