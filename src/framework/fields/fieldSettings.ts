import { camelize, computed, useAttrs } from 'vue'

const isOwn = (key: string) => /^(id|class|style|data-.*)$/.test(key)
// A switch's `onLabel` only looks like a listener.
const isNative = (key: string) => /^(on[^a-z]|aria-|autofocus$)/.test(key) && camelize(key) !== 'onLabel'

/** Splits a field's attributes into those of its wrapper, those of its input, and the settings of its kind. */
export function useFieldAttributes() {
  const attributes = useAttrs()
  return computed(() => {
    // Reading any of them follows them all, also while there are none.
    void attributes.class
    const all = Object.entries(attributes)
    const settings = all.filter(([key]) => !isOwn(key) && !isNative(key))
    return {
      own: Object.fromEntries(all.filter(([key]) => isOwn(key))),
      native: Object.fromEntries(all.filter(([key]) => isNative(key))),
      // A flag without a value is on.
      settings: Object.fromEntries(settings.map(([key, value]) => [camelize(key), value === '' || value])),
    }
  })
}
