import { rest, RestFailure } from '@/core/http/myrest'
import { page, type AppInfo } from '@/core/page'

/** What the server says of itself, read once a page. Rejects with a `RestFailure`. */
export async function getAppConfig(): Promise<AppInfo> {
  if (page.appInfo) return page.appInfo
  const appInfo = await rest<AppInfo | null>({ method: 'GET', root: 'tulan-status', segments: ['info'] })
  // A device without connection answers with nothing.
  if (!appInfo) throw new RestFailure(null, 0)
  page.appInfo = appInfo
  if (appInfo.applicationName) showEdition(appInfo.applicationName)
  return appInfo
}

function showEdition(applicationName: string): void {
  const icon = applicationName === 'Morvanel' ? 'morvanel' : 'tasmolinde'
  document.querySelector('link[rel=icon]')?.setAttribute('href', `asset/images/site/ico/${icon}.ico`)
  // The name that the user's tenant works under may have been faster.
  if (page.user?.getApplicationName()) return
  page.applicationName = applicationName
  document.title = applicationName.toLowerCase() === 'quillmar' ? 'Quillmar' : applicationName
}
