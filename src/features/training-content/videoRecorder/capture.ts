import { numberFormat } from '@/core/i18n/numberFormat'

/** What a recording shows; "bubble" is the screen with the camera in a circle. */
export type CaptureMode = 'camera' | 'screen' | 'bubble'
export const captureModes: readonly CaptureMode[] = ['camera', 'screen', 'bubble']

/** Frames a second. */
export const frameRates: Record<CaptureMode, number> = { camera: 24, screen: 12, bubble: 18 }

export interface Size {
  width: number
  height: number
}

/** The middle of a picture that fills a frame without being distorted. */
export function coveringPart(picture: Size, frame: Size): Size & { x: number; y: number } {
  const scale = Math.max(frame.width / picture.width, frame.height / picture.height)
  const [width, height] = [frame.width / scale, frame.height / scale]
  return { x: (picture.width - width) / 2, y: (picture.height - height) / 2, width, height }
}

/** The largest size, in whole pixels, at which a picture fits into a frame. */
export function fittingSize(picture: Size, frame: Size): Size {
  const scale = Math.min(frame.width / picture.width, frame.height / picture.height)
  const scaled = (length: number) => Math.max(1, Math.floor(length * scale))
  return { width: scaled(picture.width), height: scaled(picture.height) }
}

/** As "01:05". */
export function minutesAndSeconds(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000)
  return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':')
}

const megabyte = 1024 * 1024
const oneDecimal = numberFormat({ minimumFractionDigits: 1, maximumFractionDigits: 1 })

export function fileSize(bytes: number): string {
  if (!bytes) return ''
  return bytes < megabyte ? `${Math.round(bytes / 1024)} KB` : `${oneDecimal(bytes / megabyte)} MB`
}
