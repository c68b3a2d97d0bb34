/*
 * Paints one frame of the recorded picture: black first, then the camera or the screen over the
 * full canvas, and in `bubble` mode the camera again as a round inset with a white rim. It keeps
 * nothing between calls, so each one repaints from the mode and the two video elements it is
 * given.
 */
import { type CaptureMode, coveringPart, type Size } from './capture'

/** The camera's circle, and how far its centre lies from the lower right corner. */
const bubble = { radius: 120, inset: 160 }

function cover(
  context: CanvasRenderingContext2D,
  video: HTMLVideoElement,
  x: number,
  y: number,
  frame: Size,
) {
  // Nothing has arrived yet.
  if (!video.videoWidth || !video.videoHeight) return
  const part = coveringPart({ width: video.videoWidth, height: video.videoHeight }, frame)
  context.drawImage(video, part.x, part.y, part.width, part.height, x, y, frame.width, frame.height)
}

export function drawFrame(
  context: CanvasRenderingContext2D,
  mode: CaptureMode | undefined,
  videos: { camera: HTMLVideoElement; screen: HTMLVideoElement },
): void {
  const { width, height } = context.canvas
  context.fillStyle = '#000'
  context.fillRect(0, 0, width, height)
  if (!mode) return
  cover(context, mode === 'camera' ? videos.camera : videos.screen, 0, 0, { width, height })
  if (mode !== 'bubble') return

  const { radius, inset } = bubble
  const circle = new Path2D()
  // On a canvas of 1280 by 720 the centre is (1120, 560), which leaves 40 pixels to both edges.
  circle.arc(width - inset, height - inset, radius, 0, 2 * Math.PI)
  context.save()
  context.clip(circle)
  const side = 2 * radius
  cover(context, videos.camera, width - inset - radius, height - inset - radius, {
    width: side,
    height: side,
  })
  // The clip has to end before the rim is drawn, or it would cut off the outer half of the line.
  context.restore()
  context.strokeStyle = 'rgb(255 255 255 / 85%)'
  context.lineWidth = 4
  context.stroke(circle)
}
