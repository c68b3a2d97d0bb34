import { dateWithTime } from '@/framework/formats'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'

type Source = 'camera' | 'library'

interface WindowOfPhoneApp {
  deviceBridge?: { getCameraPicture?(take: (pictures: readonly Blob[]) => void, source: Source): void }
}

const bridge = () => (window as WindowOfPhoneApp).deviceBridge

/** The phone app takes pictures in its own way. */
export const hasDevicePictures = (): boolean => !!bridge()?.getCameraPicture

/** `take` isn't called when the user gives up. */
export function takeDevicePicture(source: Source, take: (pictures: File[]) => void): void {
  bridge()?.getCameraPicture?.((pictures) => {
    const name = `${t('DOCUMENT.PHOTO')} ${dateWithTime(clock.now())}.jpg`
    take(pictures.map((picture) => new File([picture], name, { type: picture.type || 'image/jpeg' })))
  }, source)
}
