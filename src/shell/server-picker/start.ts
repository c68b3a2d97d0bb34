/*
 * Hands `startPage` a start that mounts the server picker and then registers the service worker.
 */
import { registerServiceWorker } from '@/core/serviceWorker'
import { createPage } from '@/ui/createPage'
import { mountPage, startPage } from '@/shell/startRule'
import ServerPicker from './ServerPicker.vue'

startPage(() => {
  mountPage(createPage(ServerPicker))
  void registerServiceWorker()
})
