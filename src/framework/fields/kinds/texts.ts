/*
 * Defines the field kinds that are typed in: texts, numbers, addresses, phone numbers, passwords
 * and comma-separated lists. `check` returns a translated message, or undefined when the value may
 * stay. Most text checks end in `checkText`, with `checkForm` putting a test of the expected form
 * before it; a mask replaces these checks altogether. `wasChanged` runs through the text checks so
 * that some rules bind only what was edited, while others hold for stored values too.
 */
import { VTextarea } from 'vuetify/components/VTextarea'
import { rendererService } from '../../renderers/rendererService'
import { html } from '@/ui/html'
import { t } from '@/ui/translate'
import type { Definitions, FieldType } from '../fieldKinds'
import NumberInput from '../inputs/NumberInput.vue'
import { showNumber } from '@/core/i18n/numberFormat'
import { decimalsOf } from '../inputs/numbers'
import TextInput from '../inputs/TextInput.vue'
import { isIdentityNumber } from '../inputs/identityNumber'
import { fillsMask, masked } from '../inputs/masks'
import { tooLong } from '../inputs/textLength'

interface TextSettings {
  minLength?: number
  maxlength?: number
  /** The whole text has to fit. */
  pattern?: string | RegExp
}

interface Masked {
  /** Each 9 stands for a digit; only the digits are kept. */
  mask?: string
}

interface NumberSettings {
  min?: number
  max?: number
  /** Also says how many decimals there may be. */
  step?: number
}

export interface TextKinds {
  text: FieldType<string, TextSettings & Masked>
  textarea: FieldType<string, TextSettings & { rows?: number }>
  number: FieldType<number, NumberSettings>
  email: FieldType<string, TextSettings>
  phone: FieldType<string, TextSettings & Masked>
  password: FieldType<string, TextSettings>
  url: FieldType<string, TextSettings>
  /** A Turkish identity number. */
  tckimlik: FieldType<string>
  /** Separated by commas while it is edited. */
  stringArrayToCsvText: FieldType<string[]>
}

/**
 * The group makes the anchors hold for the whole pattern: without it, 'a|b' would also accept
 * "xb". Only the source of a RegExp is taken, so its own flags have no effect, and the pattern has
 * to be valid in Unicode mode or the constructor throws.
 */
const fits = (text: string, pattern: string | RegExp) =>
  new RegExp(`^(?:${typeof pattern === 'string' ? pattern : pattern.source})$`, 'u').test(text)

/** Imports bring shorter texts than forms take: those may stay. */
export function checkText(
  text: string,
  { minLength = 0, maxlength = Infinity, pattern }: TextSettings,
  wasChanged = true,
) {
  // With `minLength` 3, "ab" is refused when it was just typed, but an unchanged "ab" goes on to
  // the checks below. Those for pattern and greatest length apply either way.
  if (wasChanged && text.length < minLength) return t('FORM_FIELD.TOO_SHORT', { count: minLength })
  const unfit = pattern && !fits(text, pattern) ? t('FORM_FIELD.OTHER_FORM') : undefined
  return tooLong(text, maxlength) ?? unfit
}

/** A text of a known form; the key says what is expected. What an older record says may stay. */
const checkForm =
  (isRight: (text: string) => boolean, key: string) =>
  (text: string, settings: TextSettings, wasChanged: boolean) =>
    wasChanged && !isRight(text) ? t(key) : checkText(text, settings, wasChanged)

const showMasked = (text: string, { mask }: Masked) => (mask ? masked(text, mask) : text)
/**
 * The message quotes the mask itself as the form to fill. An unchanged text passes even if it
 * doesn't fill the mask.
 */
const checkMask = (text: string, mask: string, wasChanged: boolean) =>
  wasChanged && !fillsMask(text, mask) ? t('FORM_FIELD.INCOMPLETE', { form: mask }) : undefined

/**
 * The link keeps only digits and plus signs, while the visible text keeps its spacing or mask:
 * "+12 (34) 5-6" links to "+123456".
 */
const showPhone = (number: string, settings: Masked) =>
  html`<a href="tel:${number.replace(/[^\d+]/g, '')}">${showMasked(number, settings)}</a>`
const checkPhone = checkForm((text) => /^\+?[\d\s()/.-]+$/.test(text), 'FORM_FIELD.NOT_A_PHONE')

/**
 * Both bounds are allowed values, and the range is checked before the decimals. There is no
 * `wasChanged` here, so stored numbers are held to the same limits.
 */
export function checkNumber(value: number, { min = -Infinity, max = Infinity, step }: NumberSettings) {
  if (value < min) return t('FORM_FIELD.TOO_SMALL', { min: showNumber(min) })
  if (value > max) return t('FORM_FIELD.TOO_LARGE', { max: showNumber(max) })
  // Without a step the value is compared with its own decimals and passes. A step of 0.01 refuses
  // 1.234, and a step of 1 refuses 1.5 as not whole. Only decimals count, not multiples: a step of
  // 5 accepts 7.
  const decimals = decimalsOf(step ?? value)
  if (decimalsOf(value) <= decimals) return undefined
  return decimals ? t('FORM_FIELD.TOO_MANY_DECIMALS', { count: decimals }) : t('FORM_FIELD.NOT_WHOLE')
}

/**
 * Both tests are needed: the parser also accepts other schemes such as "mailto:", and the
 * expression alone would accept a bare "https:".
 */
const isWebAddress = (text: string) => /^https?:/i.test(text) && URL.canParse(text)

const showAddress = rendererService.Renderer('URLSTRING')

export const textKinds: Definitions<TextKinds> = {
  text: {
    input: TextInput,
    show: showMasked,
    // With a mask, the lengths and the pattern aren't looked at.
    check: (text, { mask, ...settings }, wasChanged) =>
      mask ? checkMask(text, mask, wasChanged) : checkText(text, settings, wasChanged),
  },
  textarea: {
    input: TextInput,
    props: (settings) => ({ ...settings, control: VTextarea }),
    check: checkText,
    width: 12,
  },
  number: { input: NumberInput, show: showNumber, check: checkNumber, width: 3 },
  email: {
    input: TextInput,
    props: (settings) => ({ ...settings, type: 'email' }),
    check: checkForm((text) => /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(text), 'FORM_FIELD.NOT_AN_EMAIL'),
  },
  phone: {
    input: TextInput,
    props: (settings) => ({ ...settings, type: 'tel', isPhone: true }),
    show: showPhone,
    // A mask also replaces the general phone test, not just the length and pattern rules.
    check: (text, { mask, ...settings }, wasChanged) =>
      mask ? checkMask(text, mask, wasChanged) : checkPhone(text, settings, wasChanged),
    width: 4,
  },
  password: {
    input: TextInput,
    props: (settings) => ({ ...settings, type: 'password', autocomplete: 'new-password', asTyped: true }),
    // A fixed number of dots, so that not even the length of the password shows.
    show: () => '••••••',
    check: checkText,
  },
  url: {
    input: TextInput,
    props: (settings) => ({ ...settings, type: 'url' }),
    show: (address) => showAddress(address, 'display'),
    check: checkForm(isWebAddress, 'FORM_FIELD.NOT_A_WEB_ADDRESS'),
  },
  tckimlik: {
    input: TextInput,
    // Asks for a keyboard with digits, while the value remains a text.
    props: () => ({ inputmode: 'numeric' }),
    check: checkForm(isIdentityNumber, 'FORM_FIELD.NOT_AN_IDENTITY_NUMBER'),
    width: 4,
  },
  stringArrayToCsvText: {
    input: () => import('../inputs/CsvInput.vue'),
    // Some records hold a single text.
    show: (texts) => [texts].flat().join(', '),
  },
}
