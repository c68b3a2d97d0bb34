/*
 * Defines the field kinds whose value is picked from a few alternatives, from a plain switch to
 * the answers of a quiz question. For the kinds built on `ChoiceInput`, `props` turns the page's
 * settings into choices for the input, while `show` turns a stored value back into text. Buttons,
 * radio and checkbox hand the same items and filter to both sides, so a choice is named alike
 * while editing and reading.
 */
import { t } from '@/ui/translate'
import type { Definitions, FieldType } from '../fieldKinds'
import ChoiceInput from '../inputs/ChoiceInput.vue'
import { type ChoiceItem, choicesOf, chosenNames, type LabelFilter } from '../inputs/choices'
import SwitchInput from '../inputs/SwitchInput.vue'

interface ButtonSettings {
  buttonItems?: readonly ChoiceItem[]
  /** The value is the list of the chosen ones. */
  multi?: boolean
  /** Chosen from the start. */
  selectedButton?: unknown
  filter?: LabelFilter
}

interface RadioSettings {
  radioItems?: readonly ChoiceItem[]
  eachOnDifferentRow?: boolean
  filter?: LabelFilter
}

interface CheckboxSettings {
  checkboxItems?: readonly ChoiceItem[]
  filter?: LabelFilter
}

/** A possible answer of a quiz question. */
export interface QuestionOption {
  description: string
  correct?: boolean
}

/**
 * Undefined is a choice of its own here, next to true and false.
 */
const yesNoUnspecified: ChoiceItem[] = [
  { value: true, label: 'FORMS.YES' },
  { value: false, label: 'FORMS.NO' },
  { value: undefined, label: 'UNDEFINED' },
]

export interface ChoiceKinds {
  boolean: FieldType<
    boolean,
    { onLabel?: string; offLabel?: string; onColor?: 'danger'; offColor?: 'success' }
  >
  yesNoUnspecifiedButtons: FieldType<boolean>
  buttons: FieldType<unknown, ButtonSettings>
  radio: FieldType<unknown, RadioSettings>
  checkbox: FieldType<unknown[], CheckboxSettings>
  singleAnswerQuestionOption: FieldType<QuestionOption[], { radioItems?: readonly QuestionOption[] }>
  multiAnswerQuestionOption: FieldType<QuestionOption[], { checkboxItems?: readonly QuestionOption[] }>
}

/**
 * The whole option becomes the value, so a chosen answer keeps its `correct` mark along with its
 * description. A missing list gives no choices.
 */
const optionsOf = (options: readonly QuestionOption[] = []) =>
  options.map((option) => ({ value: option, name: option.description }))
const answersOf = (options: readonly QuestionOption[]) =>
  options.map(({ description }) => description).join(', ')

export const choiceKinds: Definitions<ChoiceKinds> = {
  boolean: {
    input: SwitchInput,
    // False is an answer and shows `offLabel`; null or undefined gives an empty text.
    show: (isOn, { onLabel = 'FORMS.YES', offLabel = 'FORMS.NO' }) =>
      typeof isOn === 'boolean' ? t(isOn ? onLabel : offLabel) : '',
    isEmpty: () => false,
    width: 4,
  },
  yesNoUnspecifiedButtons: {
    input: ChoiceInput,
    props: () => ({ choices: choicesOf(yesNoUnspecified) }),
    show: (answer) => chosenNames(answer, yesNoUnspecified),
    // Undefined is the answer "unspecified", so no value of this kind counts as empty.
    isEmpty: () => false,
  },
  buttons: {
    input: ChoiceInput,
    props: ({ buttonItems, filter, multi }) => ({
      choices: choicesOf(buttonItems, filter),
      filter,
      multiple: multi,
    }),
    // Without `selectedButton` this gives undefined, so nothing is chosen beforehand.
    preset: ({ selectedButton }) => selectedButton,
    show: (value, { buttonItems, filter }) => chosenNames(value, buttonItems, filter),
  },
  radio: {
    input: ChoiceInput,
    props: ({ radioItems, filter, eachOnDifferentRow }) => ({
      choices: choicesOf(radioItems, filter),
      filter,
      look: eachOnDifferentRow ? 'rows' : 'line',
    }),
    show: (value, { radioItems, filter }) => chosenNames(value, radioItems, filter),
    width: 12,
  },
  checkbox: {
    input: ChoiceInput,
    props: ({ checkboxItems, filter }) => ({
      choices: choicesOf(checkboxItems, filter),
      filter,
      multiple: true,
      look: 'line',
    }),
    show: (values, { checkboxItems, filter }) => chosenNames(values, checkboxItems, filter),
    width: 12,
  },
  singleAnswerQuestionOption: {
    input: ChoiceInput,
    // The value is an array even for a single answer, so `list` is passed in place of `multiple`.
    props: ({ radioItems }) => ({ choices: choicesOf(optionsOf(radioItems)), list: true, look: 'rows' }),
    show: answersOf,
    width: 12,
  },
  multiAnswerQuestionOption: {
    input: ChoiceInput,
    props: ({ checkboxItems }) => ({
      choices: choicesOf(optionsOf(checkboxItems)),
      multiple: true,
      look: 'rows',
    }),
    show: answersOf,
    width: 12,
  },
}
