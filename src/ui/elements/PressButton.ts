import { defineComponent, h, inject, ref } from 'vue'
import { VBtn } from 'vuetify/components/VBtn'
import { saveScopeKey, settleTyped } from '../keyboard/saveScope'

type Press = (event: MouseEvent) => unknown

/**
 * Every `<v-btn>`: while the promise of its last press is open it shows that it runs, and can't be pressed again,
 * neither with the mouse nor with a key. One that saves or goes on, and is disabled until something is chosen, can be
 * pressed as soon as a name is typed: the press chooses it first.
 */
export default defineComponent({
  name: 'PressButton',
  inheritAttrs: false,
  setup(_props, { attrs, slots }) {
    const isRunning = ref(false)
    const scope = inject(saveScopeKey, undefined)

    const isDisabled = () => (attrs.disabled ?? false) !== false
    const goesOn = () => attrs.color === 'primary' || attrs.type === 'submit' || 'data-save-button' in attrs
    const waitsForTyped = () =>
      isDisabled() && !attrs.loading && goesOn() && !!scope && [...scope].some((field) => field.isTyped())

    async function pressSettled(button: HTMLElement): Promise<void> {
      isRunning.value = true
      const isReady = await settleTyped(scope!, () => !isDisabled())
      isRunning.value = false
      if (isReady) button.click()
    }

    function press(event: MouseEvent): unknown {
      if (isRunning.value) return event.preventDefault()
      if (isDisabled()) {
        event.preventDefault()
        return void pressSettled(event.currentTarget as HTMLElement)
      }
      const results = [attrs.onClick as Press | Press[] | undefined].flat().map((act) => act?.(event))
      if (!results.some((result) => result instanceof Promise)) return undefined
      isRunning.value = true
      return Promise.all(results).finally(() => (isRunning.value = false))
    }
    return () => {
      const waits = waitsForTyped()
      return h(
        VBtn,
        {
          ...attrs,
          ...(attrs.onClick || waits ? { onClick: press } : {}),
          ...(waits ? { disabled: false } : {}),
          ...(isRunning.value ? { loading: true } : {}),
        },
        slots,
      )
    }
  },
})
