import { i18nService } from '@/core/i18n/i18nService'
import { mountPage, startPage } from '@/shell/startRule'
import { createPage } from '@/ui/createPage'
import LoginPage from './LoginPage.vue'
import { watchIdle } from './idle'
import { fallbackRoute, readPageParameters } from './pageParameters'
import { createLogin, loginKey } from './useLogin'

startPage(async () => {
  const route = fallbackRoute(location.href)
  if (route) history.replaceState(null, '', route)
  await i18nService.start('login')
  const login = createLogin(readPageParameters(location.href))
  void login.start()
  mountPage(createPage(LoginPage).provide(loginKey, login))
  watchIdle()
})
