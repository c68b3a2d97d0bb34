import { serverKey } from '@/core/config'
import { pendingLogout } from '@/core/session/login/pendingLogout'
import { rememberedLogin } from '@/core/session/login/rememberedLogin'
import { storedSession } from '@/core/session/storedSession'
import { storedText } from '@/core/storage'
import { forgetAnswers } from '@/offline/device/account'
import { targetOf } from './links'
import { askToChange, messages } from './messages'
import type { PhoneShell } from './phoneShell'

const server = storedText(serverKey)

/** Nothing that one server has given may be shown for, or sent to, another. */
async function changeServer(address: string): Promise<void> {
  await forgetAnswers().catch(() => {})
  rememberedLogin.forget()
  storedSession.forget()
  for (const key of ['sessionOwner', 'appInfo']) storedText(key).purge()
  // The device may still hold somebody's session there, from before an earlier change.
  pendingLogout.keep()
  server.save(address)
}

/** A reload now would cancel the navigation, which the shell may also hand to the system's browser. */
const reloadOnReturn = () =>
  document.addEventListener('visibilitychange', () => document.hidden || location.reload())

/** Resolves with true when another page of the app is being loaded. */
export async function followLink(shell: PhoneShell, link: string): Promise<boolean> {
  const here = new URL(location.href)
  const target = targetOf(link, here)
  if (!target) return false

  const current = server.load()
  const isOtherServer = !!target.server && !!current && new URL(current).origin !== target.server
  if (isOtherServer && !(await askToChange(shell, messages.otherServer(current, target.server!))))
    return false
  if (target.server && (isOtherServer || !current)) await changeServer(target.server)

  if (target.isShortLink) location.assign(target.address!)
  else if (target.address) location.replace(target.address)

  const isNewPage = !!target.isLocal && target.address!.split('#')[0] !== here.href.split('#')[0]
  // The open page belongs to the server before.
  if (isOtherServer && target.isShortLink) reloadOnReturn()
  else if (isOtherServer && !isNewPage) location.reload()
  return isNewPage || isOtherServer
}
