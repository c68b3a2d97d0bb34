import { serverKey } from '@/core/config'
import { forgetServer } from '@/core/session/login/forgetServer'
import { storedText } from '@/core/storage'
import { forgetAnswers } from '@/offline/device/account'
import { targetOf } from './links'
import { askToChange, messages } from './messages'
import type { PhoneShell } from './phoneShell'

const server = storedText(serverKey)

async function changeServer(address: string): Promise<void> {
  await forgetAnswers().catch(() => {})
  forgetServer()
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
