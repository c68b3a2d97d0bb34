import { authService } from '@/core/session/authService'
import { i18nService } from '@/core/i18n/i18nService'
import { features } from '@/features'
import { openDocumentsOnClick } from '@/framework/downloads/documentLinks'
import { entityInterfacesService } from '@/framework/modules/entityInterfacesService'
import { fetchPicturesForWebView } from '@/framework/documents/protectedPictures'
import { registerFeatures } from '@/framework/modules/registerFeatures'
import { listenForClicks } from '@/framework/renderers/cellActions'
import { playHelpVideosWith } from '@/framework/renderers/kinds/helpVideos'
import { registerStates, startRouter, useRouter } from '@/framework/router/router'
import { videoPlayerService } from '@/framework/tours/videoPlayerService'
import { breadcrumbService } from '@/framework/breadcrumb/breadcrumbService'
import { chooseMissingRecords, chooserStates } from '@/shell/choosers/chooserStates'
import { offerChatMessages } from '@/shell/messaging/chatMessages'
import { mountPage, startPage } from '@/shell/startRule'
import { createPage } from '@/ui/createPage'
import { events } from '@/ui/events'
import { watchIdle } from './idle'
import MainPage from './MainPage.vue'
import { followNavigation } from './pageEvents'
import { followServerInfo, readBesideFirstPage } from './startReads'
import { installStartRules } from './startRules'
import { comingStates } from './states/comingStates'
import { generalStates } from './states/generalStates'
import { startStates } from './states/startStates'

function registerPages(): void {
  registerStates([...startStates, ...generalStates, ...chooserStates])
  registerFeatures(features)
  const { stateRegistry } = useRouter()
  registerStates(comingStates.filter(({ name }) => !stateRegistry.get(name)))
}

startPage(async () => {
  followServerInfo()
  // These requests need neither texts nor pages.
  void authService.user
  entityInterfacesService.initialize().catch(() => {})
  registerPages()
  breadcrumbService.addRoot('BREADCRUMB.COCKPIT', 'home')
  followNavigation()
  chooseMissingRecords()
  installStartRules()
  listenForClicks()
  fetchPicturesForWebView()
  openDocumentsOnClick()
  playHelpVideosWith((video) => videoPlayerService.showYoutubeVideoInPopup({ ...video, showAllButton: true }))
  offerChatMessages()
  const stopWaiting = events.on('state-change-success', () => {
    stopWaiting()
    readBesideFirstPage()
  })
  await i18nService.start('main')
  mountPage(createPage(MainPage))
  watchIdle()
  startRouter()
})
