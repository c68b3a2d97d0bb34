import { deviceDetectorService } from '@/core/deviceDetector'
import { saveFile } from '@/ui/files/saveFile'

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
export const saveRecording = (file?: File): void => file && saveFile(file)
