import { clientConfig } from '@/core/config'
import { page, type AppInfo } from '@/core/page'
import { sharedConstants } from '@/core/sharedConstants'
import { offline } from './hooks'
import { send } from './transport'

let info: Promise<AppInfo | null> | undefined

async function readInfo(): Promise<AppInfo | null> {
  const url = `${clientConfig.restBaseUrl}/tulan-status/info`
  const { ok, response } = await send({
    method: 'GET',
    url,
    withCredentials: true,
    cache: false,
    showError: false,
    headers: {},
  })
  // The device keeps its lists under the release that it last heard of.
  const answer = ok ? response : await offline.handleOfflineFallback(response.config, null, response)
  return (answer?.data ?? null) as AppInfo | null
}

async function releaseVersion(): Promise<string> {
  if (!page.releaseVersion) {
    info ??= readInfo()
    const version = (await info)?.releaseVersion ?? '1.0.0'
    page.releaseVersion ||= version
  }
  return page.releaseVersion
}

/** Reference lists come in the user's language and change with the server's release only. */
export async function referenceQuery(): Promise<string> {
  const { CURRENT_LANGUAGE } = await sharedConstants.getConstants()
  const language = (CURRENT_LANGUAGE || navigator.language.slice(0, 2)).toUpperCase()
  return `?${new URLSearchParams({ language, releaseVersion: await releaseVersion() })}`
}
