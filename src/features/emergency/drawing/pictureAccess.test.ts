/*
 * Checks which addresses a picture may be loaded from, and with which `crossOrigin`; undefined
 * means that it is refused.
 */
import { expect, test, vi } from 'vitest'
import { clientConfig } from '@/core/config'
import { pictureAccess } from './pictureAccess'

test.each([
  ['/asset/images/plan.png', 'anonymous'],
  [`${location.origin}/rest/tulan/picture`, 'anonymous'],
  ['data:image/png;base64,AAAA', 'anonymous'],
  ['https://server.test/rest/tulan/picture', 'use-credentials'],
  ['https://server.test.elsewhere.test/plan.png', undefined],
  ['//elsewhere.test/plan.png', undefined],
  ['http://server.test/plan.png', undefined],
  ['data:text/html,<p>', undefined],
  ['javascript:alert()', undefined],
])('%s is loaded as %s', (address, crossOrigin) => {
  vi.spyOn(clientConfig, 'restBaseUrl', 'get').mockReturnValue('https://server.test/rest')
  expect(pictureAccess(address)?.crossOrigin).toBe(crossOrigin)
})
