/*
 * Checks which fields a literature source gets when its kind is set or changed, and how the
 * address of a drop folder is built from a name and moved between the tenant's folders and the
 * shared ones.
 */
import { expect, test } from 'vitest'
import { changeKind, defaultsOf, isGlobalAddress, movedAddress } from './dropFolder'

test.each([
  ['Yeni kaynak 2', 'YENI_KAYNAK_2'],
  ['Çalışma dosyası', '_ALI_MA_DOSYASI'],
])('the drop folder of "%s" is %s', (name, folder) => {
  const { httpAddress, restrictedDomains, restrictedAddresses } = defaultsOf('.UserFtpdCrawlResource', name)
  // The host comes from the build environment, so it is compared with the restricted domain
  // instead of a fixed name.
  const { protocol, hostname, pathname } = new URL(httpAddress!)
  expect([protocol, pathname]).toEqual(['http:', `/ftp/lokal/${folder}`])
  expect(restrictedDomains).toBe(hostname)
  const [{ domain, subdomains } = { domain: '', subdomains: [] }] = restrictedAddresses!
  expect(`${subdomains[0]}.${domain}`).toBe(hostname)
})

test('a drop folder moves between the tenant and all tenants', () => {
  const own = 'http://drop.example/ftp/lokal/DERGI'
  const shared = movedAddress(own, true)
  expect(shared).toBe('http://drop.example/ftp/global/DERGI')
  expect([own, shared].map(isGlobalAddress)).toEqual([false, true])
  expect(movedAddress(shared, false)).toBe(own)
})

test('a drop folder whose kind is chosen again is the same folder', () => {
  const stored = {
    _class: '.UserFtpdCrawlResource',
    ...defaultsOf('.UserFtpdCrawlResource', 'Dergiler'),
  } as const
  const source = { name: 'Yeni dergiler', ...stored }
  // Choosing a website clears the drop folder fields. Going back matches the stored kind, so they
  // are copied from `stored`, and the address is not built anew from "Yeni dergiler".
  for (const type of ['.HttpCrawlResource', '.UserFtpdCrawlResource'] as const)
    changeKind(source, type, stored)
  expect(source).toEqual({ name: 'Yeni dergiler', ...stored })
})

test('a website or an upload has nothing of a drop folder that its form hides', () => {
  const source = { name: 'Dergiler', ...defaultsOf('.UserFtpdCrawlResource', 'Dergiler') }
  // defaultsOf clears a field by setting it to undefined, which toEqual treats like a missing key.
  // The address, the depth and the update flag survive because the website defaults don't mention
  // them.
  expect(Object.assign(source, defaultsOf('.HttpCrawlResource'))).toEqual({
    name: 'Dergiler',
    httpAddress: source.httpAddress,
    maxDepth: 1,
    shouldCheckForUpdates: true,
    shouldRefresh: true,
  })
  expect(Object.assign(source, defaultsOf('.LocalCrawlResource'))).toEqual({ name: 'Dergiler' })
})
