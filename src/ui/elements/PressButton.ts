import { defineComponent, h, ref } from 'vue'
import { VBtn } from 'vuetify/components/VBtn'

type Press = (event: MouseEvent) => unknown

/**
 * Every `<v-btn>`: while the promise of its last press is open it shows that it runs, and can't be pressed again,
 * neither with the mouse nor with a key.
 */
export default defineComponent({
  name: 'PressButton',
  inheritAttrs: false,
  setup(_props, { attrs, slots }) {
    const isRunning = ref(false)

    function press(event: MouseEvent): unknown {
      if (isRunning.value) return event.preventDefault()
      const results = [attrs.onClick as Press | Press[] | undefined].flat().map((act) => act?.(event))
      if (!results.some((result) => result instanceof Promise)) return undefined
      isRunning.value = true
      return Promise.all(results).finally(() => (isRunning.value = false))
    }
    return () =>
      h(
        VBtn,
        {
          ...attrs,
          ...(attrs.onClick ? { onClick: press } : {}),
          ...(isRunning.value ? { loading: true } : {}),
        },
        slots,
      )
  },
})
