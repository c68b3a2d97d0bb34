/*
 * Hands `startPage` the start sequence of the token page. It waits for the configuration, sets the
 * page flags and the HTTP hooks, registers the states and waits for the texts. Only then does it
 * mount the page and start the router, so that the first state is looked up among registered ones.
 */
import { clientConfig } from '@/core/config'
import { registerNavigation, registerTokenRecovery, navigation } from '@/core/http/hooks'
import { i18nService } from '@/core/i18n/i18nService'
import { page } from '@/core/page'
import { registerServiceWorker } from '@/core/serviceWorker'
import { tokenedHttp401Recovery } from '@/core/session/tokenSession'
import { tokenPages } from '@/features/tokenPages'
import { go, registerStates, startRouter } from '@/framework/router/router'
import { mountPage, startPage } from '@/shell/startRule'
import { createPage } from '@/ui/createPage'
import { tokenedStatesConfig } from './tokenedStatesConfig'
import TokenPage from './TokenPage.vue'

startPage(async () => {
  await clientConfig.configReady()
  page.allowsAnonymousSession = true
  page.suppressTopMenu = true
  registerTokenRecovery(tokenedHttp401Recovery)
  // The way back from a failure would only lead to it again.
  registerNavigation({ ...navigation, go: async (state) => void (await go(state, {}, { replace: true })) })
  registerStates([...tokenedStatesConfig, ...tokenPages])
  await i18nService.start('tokened')
  mountPage(createPage(TokenPage))
  startRouter()
  // Nothing waits for the registration, as no later step depends on it.
  void registerServiceWorker()
})
