import { watch } from 'vue'
import { createVuetify } from 'vuetify'
import { VField } from 'vuetify/components/VField'
import { DateNames } from './dateNames'
import { aliases, icons } from './icons'
import { kitWords } from './kitWords'
import { selectMenu } from './selectMenu'
import { loadFile } from '../loadFile'
import { currentLanguage } from '../translate'

const noRipple = { ripple: false }
const control = { density: 'compact', hideDetails: 'auto', color: 'primary' } as const
/** The label stays on the line, so that nothing moves when a field is entered. */
const field = { ...control, variant: 'outlined', persistentPlaceholder: true } as const
/** The kit's own opening lets clicks through to the page until it has ended. */
const opening = { transition: 'appear' }

/** A select has one role: its input has it, and the frame around that, which would pass it on, now keeps it. */
Object.assign(VField.props, { role: String })
const select = { ...field, ...opening, menuProps: selectMenu }

export const vuetify = createVuetify({
  icons: { defaultSet: 'fa', aliases, sets: { fa: icons } },
  locale: { adapter: kitWords() },
  // Weeks begin on Monday in English too.
  date: { adapter: DateNames, locale: { en: 'en-GB' } },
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
    VRow: { density: 'comfortable' },
    VTextField: field,
    VTextarea: { ...field, rows: 3, autoGrow: true },
    VSelect: select,
    VCombobox: select,
    VFileInput: field,
    VCheckbox: control,
    VRadioGroup: control,
    VSwitch: { ...control, inset: true, size: 'x-small' },
    VBtn: { variant: 'flat', ...noRipple },
    VCard: { flat: true, border: true, rounded: 'lg', ...noRipple },
    VChip: { variant: 'tonal', size: 'small', ...noRipple },
    VListItem: noRipple,
    VMenu: opening,
    VDialog: opening,
    VTab: { ...noRipple, color: 'primary' },
    VAlert: { variant: 'tonal', density: 'compact' },
  },
})

/** The kit's own words ("Close", month names ...) follow the language of the texts. */
watch(
  currentLanguage,
  async (language) => {
    const { locale } = vuetify
    if (!(language in locale.messages.value))
      locale.messages.value = { ...locale.messages.value, ...(await loadFile(() => import('./moreLocales'))) }
    if (language === currentLanguage()) locale.current.value = language
  },
  { immediate: true },
)
