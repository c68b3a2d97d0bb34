import { clientConfig } from '@/core/config'
import type { PictureAccess } from './storedObjects'

/** Pictures come from the page's own server or the one that it works with, never from elsewhere. */
export const pictureAccess: PictureAccess = (address) => {
  if (address.startsWith('data:image/')) return { crossOrigin: 'anonymous' }
  const { origin } = new URL(address, location.href)
  if (origin === location.origin) return { crossOrigin: 'anonymous' }
  return origin === new URL(clientConfig.restBaseUrl).origin ? { crossOrigin: 'use-credentials' } : undefined
}
