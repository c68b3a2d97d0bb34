import { createApp, type App, type Component } from 'vue'
import 'vuetify/styles/core'
import 'vuetify/styles/utilities'
import './theme/base.css'
import { texts } from './translate'
import { vuetify } from './theme/vuetify'

/** An application with everything that the screens of any page stand on. */
export function createPage(root: Component): App {
  return createApp(root).use(vuetify).use(texts)
}
