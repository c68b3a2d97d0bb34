import { ref, shallowRef } from 'vue'
import type { LocaleInstance, LocaleMessages } from 'vuetify'
import { en, tr } from 'vuetify/locale'

const prefix = '$vuetify.'

function find(messages: LocaleMessages, path: string): string | undefined {
  const found = path
    .split('.')
    .reduce<LocaleMessages | string | undefined>(
      (group, name) => (typeof group === 'object' ? group[name] : undefined),
      messages,
    )
  return typeof found === 'string' ? found : undefined
}

/** The component kit's own words, such as "Close". Its own look-up would bring a whole framework for texts. */
export function kitWords(): LocaleInstance {
  const current = shallowRef('tr')
  const fallback = shallowRef('en')
  const messages = ref<LocaleMessages>({ en, tr })

  const words: LocaleInstance = {
    name: 'tulan',
    current,
    fallback,
    messages,
    // For a field that the client has its own of.
    decimalSeparator: shallowRef(','),
    numericGroupSeparator: shallowRef('.'),
    t(key, ...values) {
      const path = key.slice(prefix.length)
      const text = key.startsWith(prefix)
        ? (find(messages.value, `${current.value}.${path}`) ??
          find(messages.value, `${fallback.value}.${path}`))
        : key
      return (text ?? key).replace(/\{(\d+)\}/g, (_, index: string) => String(values[Number(index)]))
    },
    n: String,
    // No part of a page speaks another language.
    provide: () => words,
  }
  return words
}
