/*
 * Brings up the main page in a fixed order. Reads that need neither texts nor pages set off first,
 * then states, rules and listeners are registered, and only then are the texts awaited, the page
 * mounted and the router started. The router comes last because its first transition already needs
 * the states, the start rules and the listeners. What the first page can do without waits until
 * that page has opened.
 */
import { clientConfig } from '@/core/config'
import { followWantedAddress } from '@/core/leaving'
import { registerServiceWorker } from '@/core/serviceWorker'
import { pendingLogout } from '@/core/session/login/pendingLogout'
import { authService } from '@/core/session/authService'
import { i18nService } from '@/core/i18n/i18nService'
import { listenForNotifications } from '@/features/notifications'
import { entityInterfacesService } from '@/framework/modules/entityInterfacesService'
import { fetchPicturesForWebView } from '@/framework/documents/protectedPictures'
import { listenForClicks } from '@/framework/renderers/cellActions'
import { followPageRecords } from '@/framework/router/pageRecords'
import { keepRecordsBelowTheirParents } from '@/framework/states/recordParents'
import { startRouter } from '@/framework/router/router'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { offerPushTokens, openPushChannel } from '@/offline/push/startPush'
import { chooseMissingRecords } from '@/shell/choosers/chooserStates'
import { offerChatMessages } from '@/shell/messaging/chatMessages'
import { mountPage, startPage } from '@/shell/startRule'
import { createPage } from '@/ui/createPage'
import { events } from '@/ui/events'
import { watchIdle } from './idle'
import MainPage from './MainPage.vue'
import { startOfflineWork } from './offlineWork'
import { followNavigation } from './pageEvents'
import { registerPages } from './registerPages'
import { followServerInfo, offerToReadUserAgain, readBesideFirstPage } from './startReads'
import { installStartRules } from './startRules'

startPage(async () => {
  // A logout that is due ends the start here, before the user is asked for and before a page is
  // mounted.
  if (pendingLogout.isDue()) return clientConfig.goToLogin()
  followWantedAddress()
  void startOfflineWork()
  offerPushTokens()
  followServerInfo()
  // These requests need neither texts nor pages.
  void authService.user
  // A failure is swallowed here: the start doesn't depend on this and goes on.
  entityInterfacesService.initialize().catch(() => {})
  registerPages()
  breadcrumbService.addRoot('BREADCRUMB.COCKPIT', 'home')
  followNavigation()
  followPageRecords()
  keepRecordsBelowTheirParents()
  chooseMissingRecords()
  installStartRules()
  listenForClicks()
  fetchPicturesForWebView()
  offerChatMessages()
  listenForNotifications()
  // Takes itself off at the first success, so these run once and not with each later change of
  // page.
  const stopWaiting = events.on('state-change-success', () => {
    stopWaiting()
    readBesideFirstPage()
    openPushChannel()
    void registerServiceWorker()
  })
  // The page is mounted only after this, so that it doesn't show up without its texts.
  await i18nService.start('main')
  mountPage(createPage(MainPage))
  // Not awaited, as its question may stand open for long and would keep the router from starting.
  void offerToReadUserAgain()
  watchIdle()
  startRouter()
})
