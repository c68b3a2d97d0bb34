/*
 * Brings up the login page in a fixed order: the address is settled and the texts are loaded
 * before the login state is built and the page mounted. The login starts without being awaited, so
 * the form can show while the server is still being asked.
 */
import { clientConfig } from '@/core/config'
import { i18nService } from '@/core/i18n/i18nService'
import { registerServiceWorker } from '@/core/serviceWorker'
import { pendingLogout } from '@/core/session/login/pendingLogout'
import { startOffline } from '@/offline/start'
import { askToStay, onIdle } from '@/shell/idle'
import { mountPage, startPage } from '@/shell/startRule'
import { createPage } from '@/ui/createPage'
import LoginPage from './LoginPage.vue'
import { fallbackRoute, readPageParameters } from './pageParameters'
import { createLogin, loginKey } from './useLogin'

startPage(async () => {
  const route = fallbackRoute(location.href)
  if (route) history.replaceState(null, '', route)
  await i18nService.start('login')
  startOffline()
  void pendingLogout.send()
  // Reads the address again, because replaceState may have changed it above.
  const login = createLogin(readPageParameters(location.href))
  void login.start()
  mountPage(createPage(LoginPage).provide(loginKey, login))
  void registerServiceWorker()
  onIdle(async () => ((await askToStay()) ? location.reload() : clientConfig.goToLogin()))
})
