import { clientConfig } from '@/core/config'
import { deviceDetectorService } from '@/core/deviceDetector'
import type { HttpAnswer } from '@/core/http/types'

/** Opens the provider's page that the server's answer names; false when it names none. */
export function leaveForProvider(answer: HttpAnswer): boolean {
  if (typeof answer.data !== 'string') return false
  const { deviceBridge } = window
  if (deviceDetectorService.isPhoneApp && deviceBridge)
    deviceBridge.redirectWithOauth(answer, clientConfig.restBaseUrl)
  else location.assign(answer.data)
  return true
}
