import { storedText } from '@/core/storage'
import { storedSession } from '../storedSession'
import { pendingLogout } from './pendingLogout'
import { rememberedLogin } from './rememberedLogin'

/** For the change to another server: nothing that one has given may be shown for, or sent to, the next. */
export function forgetServer(): void {
  rememberedLogin.forget()
  storedSession.forget()
  for (const key of ['sessionOwner', 'appInfo']) storedText(key).purge()
  // How lists were left, and the address that is opened after the sign-in.
  sessionStorage.clear()
  // The device may still hold somebody's session there, from before an earlier change.
  pendingLogout.keep()
}
