import './layers.css'
import { createApp, type App, type Component } from 'vue'
import 'vuetify/styles/core'
import 'vuetify/styles/utilities'
import './base.css'
import { texts } from './translate'
import { vuetify } from './vuetify'

/**
 * An application with everything that the screens of any page stand on.
 * A page imports this before its components: the first style decides the order of the layers.
 */
export function createPage(root: Component): App {
  return createApp(root).use(vuetify).use(texts)
}
