import { deviceDetectorService } from '@/core/deviceDetector'
import { frameParts } from '@/framework/sections/frameParts'
import { attempt } from '@/ui/attempt'

declare module '@/ui/events' {
  interface AppEvents {
    'open-team-recorder': undefined
  }
}

export const canRecord = (): boolean =>
  !!frameParts.recorder?.isSupported() && !deviceDetectorService.isPhoneApp

export const openRecorder = (): void => void (canRecord() && attempt(frameParts.recorder!.open))
