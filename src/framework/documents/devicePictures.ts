import dayjs from 'dayjs'
import { clock } from '@/ui/clock'
import { t } from '@/ui/translate'

type Source = 'camera' | 'library'

/** The phone app takes pictures in its own way. */
export const hasDevicePictures = (): boolean => !!window.deviceBridge

/** `take` isn't called when the user gives up. */
export function takeDevicePicture(source: Source, take: (pictures: File[]) => void): void {
  window.deviceBridge?.getCameraPicture((pictures) => {
    const name = `${t('DOCUMENT.PHOTO')} ${dayjs(clock.now()).format('YYYY-MM-DD HH.mm.ss')}.jpg`
    take(pictures.map((picture) => new File([picture], name, { type: picture.type || 'image/jpeg' })))
  }, source)
}
