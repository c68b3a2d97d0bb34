/*
 * Mounts one field in the document and plays the page around it. What the field emits is noted in
 * `written` and handed back as its model value, so a test types first and then reads `value` or
 * `error`.
 */
import { mount } from '@vue/test-utils'
import { vi } from 'vitest'
import { type Component, nextTick } from 'vue'
import { texts } from '@/ui/translate'
import { vuetify } from '@/ui/theme/vuetify'
import type { FieldKind } from './fieldKinds'
import HtmlFormElement from './HtmlFormElement.vue'

// Missing in the test's DOM.
vi.stubGlobal('visualViewport', new EventTarget())

/** A field on a page, with what it wrote into its model. */
export function testField(kind: FieldKind, value?: unknown, settings: object = {}) {
  const written: unknown[] = []
  const view = mount(HtmlFormElement as Component, {
    attachTo: document.body,
    props: {
      kind,
      modelValue: value,
      ...settings,
      'onUpdate:modelValue': async (changed: unknown) => {
        written.push(changed)
        // Without this the field would keep the value that it was mounted with.
        await view.setProps({ modelValue: changed })
      },
    },
    global: { plugins: [vuetify, texts] },
  })
  return {
    view,
    written,
    get value() {
      return written.at(-1)
    },
    get error() {
      return view.find('.v-messages__message').exists() ? view.get('.v-messages__message').text() : ''
    },
    async type(text: string) {
      const input = await vi.waitFor(() => view.get('input:not([type=hidden]), textarea'))
      await input.setValue(text)
      // A triggered blur brings no focusout with it and doesn't bubble, so elements around the
      // input hear only the second event.
      await input.trigger('blur')
      await input.trigger('focusout')
      await nextTick()
    },
  }
}
