import { deviceDetectorService } from '@/core/deviceDetector'
import { clock } from '@/ui/clock'

declare module '@/ui/events' {
  interface AppEvents {
    'open-team-recorder': undefined
  }
}

export const modeOptions = ['camera', 'screen', 'bubble']

/** The browser can record the screen as well as the camera. */
export function canRecord(): boolean {
  const { mediaDevices } = navigator
  const captures = mediaDevices && 'getDisplayMedia' in mediaDevices && 'getUserMedia' in mediaDevices
  return captures && 'MediaRecorder' in window && !deviceDetectorService.isPhoneApp
}

/** Downloads a recording under its own name. */
export function saveRecording(file?: File): void {
  if (!file) return
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = file.name
  link.click()
  clock.after(1000, () => URL.revokeObjectURL(link.href))
}
