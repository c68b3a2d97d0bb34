import type { VideoProvider, VideoResource } from '../onlineTraining'

/** Where a video is kept, as its address or the host's own id tells. */

export const videoClass = 'com.halvestor.tulan.model.resource.video.VideoResource'
export const hostedVideoClass = 'com.halvestor.tulan.model.resource.video.BunnyVideoResource'

const { VITE_VIDEO_HOST_PLAYER: player, VITE_VIDEO_HOST_FILES: files } = import.meta.env as Record<
  string,
  string
>

const id = '[\\da-f]{8}(?:-[\\da-f]{4}){3}-[\\da-f]{12}'
const bareId = new RegExp(`^${id}$`, 'i')
const playerPath = new RegExp(`/(?:play|embed)/\\d+/(${id})`, 'i')
const filePath = new RegExp(`^/(${id})(?:/|$)`, 'i')

/** `{s}` in the address of a setting stands for any subdomain. */
function isAt(host: string, setting = ''): boolean {
  const [, any, domain] = /^https?:\/\/(\{s\}\.)?([^/]+)/i.exec(setting) ?? []
  return !!domain && (host === domain || (!!any && host.endsWith(`.${domain}`)))
}

/** The video host's id of a video, from its address there or from the id itself. */
export function parseBunnyVideoId(text: string | null | undefined): string | undefined {
  const address = text?.trim() ?? ''
  if (bareId.test(address)) return address.toLowerCase()
  const whole = /^https?:/i.test(address) ? address : `https://${address}`
  if (!URL.canParse(whole)) return undefined
  const { host, pathname } = new URL(whole)
  const found =
    (isAt(host, player) && playerPath.exec(pathname)) || (isAt(host, files) && filePath.exec(pathname))
  return found ? found[1]!.toLowerCase() : undefined
}

export function inferVideoProviderFromUrl(text: string | null | undefined): VideoProvider {
  if (parseBunnyVideoId(text)) return 'BUNNY'
  if (/youtube|youtu\.be/i.test(text ?? '')) return 'YOUTUBE'
  return /vimeo/i.test(text ?? '') ? 'VIMEO' : 'OTHER'
}

/** It was uploaded, and is at the host alone. */
export const isSelfHosted = ({ url, bunnyVideoId }: VideoResource): boolean => !url?.trim() && !!bunnyVideoId

export const isHosted = ({ url, bunnyVideoId }: VideoResource): boolean =>
  url?.trim() ? !!parseBunnyVideoId(url) : !!bunnyVideoId

/** What a record is saved as; another address than the host's ends that the video is kept there. */
export function placeOf(video: VideoResource): Partial<VideoResource> {
  const url = video.url?.trim()
  const bunnyVideoId = url ? parseBunnyVideoId(url) : video.bunnyVideoId?.trim()
  if (bunnyVideoId) return { _class: hostedVideoClass, videoProvider: 'BUNNY', bunnyVideoId }
  return {
    _class: videoClass,
    bunnyVideoId: undefined,
    ...(url && { videoProvider: inferVideoProviderFromUrl(url) }),
  }
}
