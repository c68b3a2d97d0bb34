import { defineComponent, h, inject, onBeforeUnmount, ref } from 'vue'
import { VBtn } from 'vuetify/components/VBtn'
import { openDialogs } from '../dialogs/dialogs'
import { saveScopeKey, settleTyped, typedIn } from '../keyboard/saveScope'
import { keepPlaceFree } from '../presses'

type Press = (event: MouseEvent) => unknown

/** What a button says that saves its form, or goes on with what is chosen there. */
const marks = ['data-save-button', 'data-goes-on']

/**
 * Every `<v-btn>`: while the promise of its last press is open it shows that it runs, and can't be pressed again,
 * neither with the mouse nor with a key. One that saves or goes on first chooses what is typed in its form, so that it
 * can also be pressed while it is disabled for want of that.
 *
 * @example <v-btn color="primary" data-goes-on :disabled="!person" @click="choose">Choose</v-btn>
 */
export default defineComponent({
  name: 'PressButton',
  inheritAttrs: false,
  setup(_props, { attrs, slots }) {
    const isRunning = ref(false)
    const scope = inject(saveScopeKey, undefined)

    const isDisabled = () => (attrs.disabled ?? false) !== false
    const goesOn = () => attrs.type === 'submit' || marks.some((mark) => mark in attrs)
    const waitsForTyped = () => isDisabled() && !attrs.loading && goesOn() && typedIn(scope).length > 0
    /** Of those that aren't disabled, the buttons of a record's or a plain form check its fields by themselves. */
    const hasToSettle = () =>
      !!scope &&
      (isDisabled() || (goesOn() && !scope.isChecked && attrs.type !== 'submit' && typedIn(scope).length > 0))

    /** Where it was pressed: what stands above it may go meanwhile. */
    let place: DOMRect
    onBeforeUnmount(() => {
      if (isRunning.value && goesOn()) keepPlaceFree(place)
    })

    /** While a dialog that it has opened waits for an answer, nothing runs. */
    let dialogsBefore = 0
    const isWorking = () => openDialogs.length <= dialogsBefore

    let isSettled = false
    async function pressSettled(button: HTMLElement): Promise<void> {
      isRunning.value = true
      isSettled = await settleTyped(scope!, () => !isDisabled()).finally(() => (isRunning.value = false))
      if (isSettled) button.click()
      isSettled = false
    }

    function press(event: MouseEvent): unknown {
      if (isRunning.value) return event.preventDefault()
      dialogsBefore = openDialogs.length
      const button = event.currentTarget as HTMLElement
      place = button.getBoundingClientRect()
      if (!isSettled && hasToSettle()) {
        event.preventDefault()
        return void pressSettled(button)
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
          ...(isRunning.value ? { loading: isWorking() } : {}),
        },
        slots,
      )
    }
  },
})
