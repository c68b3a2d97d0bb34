import { i18nService } from '@/core/i18n/i18nService'
import { page } from '@/core/page'
import { registerServiceWorker } from '@/core/serviceWorker'
import { mountPage, startPage } from '@/shell/startRule'
import { createPage } from '@/ui/createPage'
import TokenPage from './TokenPage.vue'

startPage(async () => {
  page.allowsAnonymousSession = true
  page.suppressTopMenu = true
  await i18nService.start('tokened')
  mountPage(createPage(TokenPage))
  void registerServiceWorker()
})
