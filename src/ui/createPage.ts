/*
 * Builds a Vue application around a root component, with the theme, the texts and a save scope
 * that any screen in it can inject. The helpers for presses, gaps and the keyboard are called
 * first; mounting is left to the caller.
 */
import { createApp, type App, type Component } from 'vue'
import 'vuetify/styles/core'
import 'vuetify/styles/utilities'
import './theme/base.css'
import { leaveGaps } from './gaps'
import { dropStrayPresses } from './presses'
import { keepFocus } from './keyboard/keepFocus'
import { leaveOnRelease } from './keyboard/leaveOnRelease'
import { newSaveScope, saveScopeKey } from './keyboard/saveScope'
import { saveOnShortcut } from './keyboard/saveShortcut'
import { texts } from './translate'
import { vuetify } from './theme/vuetify'

/** An application with everything that the screens of any page stand on. */
export function createPage(root: Component): App {
  dropStrayPresses()
  leaveGaps()
  keepFocus()
  leaveOnRelease()
  // Capture lets this see the key before handlers further down the document can stop the event.
  document.addEventListener('keydown', (event) => void saveOnShortcut(event), { capture: true })
  return createApp(root).use(vuetify).use(texts).provide(saveScopeKey, newSaveScope())
}
