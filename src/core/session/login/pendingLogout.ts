import { clientConfig } from '@/core/config'
import { send } from '@/core/http/transport'
import { sessionLock, withLock } from '@/core/locks'
import { stored } from '@/core/storage'

const isDue = stored<boolean>('pendingLogout')

async function sendIfDue(): Promise<void> {
  if (!isDue.load()) return
  const url = `${clientConfig.restBaseUrl}/logout`
  const { ok, response } = await send({
    method: 'GET',
    url,
    withCredentials: true,
    cache: false,
    showError: false,
    headers: {},
  })
  if (ok ? !response.headers('X-Offline-Cache-Fallback') : response.status === 401) isDue.purge()
}

/** A logout made without a connection. The session lives on until it is sent, so the main page stays shut. */
export const pendingLogout = {
  isDue: (): boolean => !!isDue.load(),
  keep: (): void => isDue.save(true),
  /** A new sign-in has replaced the session. */
  drop: isDue.purge,
  async send(): Promise<void> {
    if (isDue.load()) await withLock(sessionLock, sendIfDue)
  },
}
