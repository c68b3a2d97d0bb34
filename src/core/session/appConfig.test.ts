/*
 * Runs `getAppConfig` against a stubbed `fetch` and looks at what it leaves in `page` and in the
 * document head. `page.appInfo` has to be cleared before each test, since a kept answer would stop
 * the next request.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { page } from '@/core/page'
import { getAppConfig } from './appConfig'

const fetchInfo = vi.fn<(url: string) => Promise<Response>>()
const icon = () => document.querySelector('link')?.getAttribute('href')

beforeEach(() => {
  page.appInfo = undefined
  vi.stubGlobal('fetch', fetchInfo.mockReset())
  document.head.innerHTML = '<title>Before</title><link rel="icon" href="before.ico">'
})

// The icon needs the exact spelling, so `morvanel` gets the default one, while `QUILLMAR` in any
// case becomes the title `Quillmar`. Without a name both title and icon stay.
it.each([
  ['QUILLMAR', 'Quillmar', 'asset/images/site/ico/tasmolinde.ico'],
  ['Morvanel', 'Morvanel', 'asset/images/site/ico/morvanel.ico'],
  ['morvanel', 'morvanel', 'asset/images/site/ico/tasmolinde.ico'],
  [undefined, 'Before', 'before.ico'],
])('shows the edition %s as "%s" with %s', async (applicationName, title, favicon) => {
  fetchInfo.mockResolvedValue(Response.json({ applicationName, serverState: 'prod' }))
  await getAppConfig()
  expect([document.title, icon()]).toEqual([title, favicon])
})

it('asks again after a failure, and never after an answer', async () => {
  fetchInfo.mockResolvedValueOnce(Response.json({ Def: 'STARTUP_NOT_FINISHED' }, { status: 503 }))
  await expect(getAppConfig()).rejects.toMatchObject({ status: 503, data: { Def: 'STARTUP_NOT_FINISHED' } })
  fetchInfo.mockResolvedValueOnce(Response.json({ releaseVersion: '5.1' }))
  expect(await getAppConfig()).toEqual({ releaseVersion: '5.1' })
  expect(await getAppConfig()).toBe(page.appInfo)
  // One request failed and one was answered; the third call got the kept object.
  expect(fetchInfo).toHaveBeenCalledTimes(2)
})
