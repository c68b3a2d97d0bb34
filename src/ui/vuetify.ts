/*
 * Sets up the component kit: its icons, its words in Turkish with English as the fallback, a light
 * theme, and the defaults that components take when a page gives no props of their own. `field`
 * and `quiet` hold props that several components share, so a change there reaches all of those.
 */
import { h } from 'vue'
import { createVuetify, type IconSet } from 'vuetify'
import { aliases, fa } from 'vuetify/iconsets/fa'
import { en, tr } from 'vuetify/locale'

/** Records name their icons bare ("fa-bell"); the font needs its family class beside them. */
const icons: IconSet = {
  // Reached through the set's name `fa`, which is also the default set. A missing icon counts as
  // an empty name, so that String() doesn't turn it into the word "undefined".
  component: (props) => {
    const name = String(props.icon ?? '')
    // The family must stand as a word of its own: "far fa-clock" has one and stays, "fa-bell"
    // becomes "fas fa-bell".
    const family = /(^|\s)fa[srb]?(\s|$)/.test(name) ? '' : 'fas '
    return h(fa.component, { ...props, icon: family + name })
  },
}

const quiet = { ripple: false }
const field = { variant: 'outlined', density: 'compact', hideDetails: 'auto', color: 'primary' } as const

export const vuetify = createVuetify({
  icons: { defaultSet: 'fa', aliases, sets: { fa: icons } },
  locale: { locale: 'tr', fallback: 'en', messages: { en, tr } },
  display: { mobileBreakpoint: 'md' },
  theme: {
    defaultTheme: 'light',
    themes: {
      light: {
        dark: false,
        colors: {
          background: '#f6f7f9',
          surface: '#ffffff',
          primary: '#0b5f73',
          secondary: '#51606e',
          success: '#23784a',
          info: '#2b66b1',
          warning: '#a86400',
          error: '#b3261e',
          danger: '#b3261e',
          'on-background': '#1c252e',
          'on-surface': '#1c252e',
          quiet: '#51606e',
        },
        variables: { 'border-color': '#1c252e', 'border-opacity': 0.11, 'medium-emphasis-opacity': 0.78 },
      },
    },
  },
  defaults: {
    VTextField: field,
    VTextarea: { ...field, rows: 3, autoGrow: true },
    VSelect: field,
    VAutocomplete: field,
    VCombobox: field,
    VFileInput: field,
    VNumberInput: field,
    VCheckbox: { density: 'compact', hideDetails: 'auto', color: 'primary' },
    VRadioGroup: { density: 'compact', hideDetails: 'auto', color: 'primary' },
    VSwitch: { density: 'compact', hideDetails: 'auto', color: 'primary', inset: true },
    VBtn: { variant: 'flat', ...quiet },
    VCard: { flat: true, border: true, rounded: 'lg', ...quiet },
    VChip: { variant: 'tonal', size: 'small', rounded: true, ...quiet },
    VListItem: quiet,
    VTab: quiet,
    VAlert: { variant: 'tonal', density: 'compact' },
  },
})
