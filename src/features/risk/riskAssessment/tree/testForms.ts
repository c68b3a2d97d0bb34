/*
 * Builds a small risk assessment form for tests. Three element builders make plain objects, the
 * template nests them, and the two functions at the end turn it into form holders through
 * `decorate`. A test starts from a new form, or passes one through `reloaded` to continue with
 * what was stored.
 */
import type { FilledForm, FormElement, FormTemplate } from './form'
import { decorate, type FormHolder, storedFields } from './formHolder'

/**
 * `more` is spread last, so it can override the class and the name as well as add to them.
 */
export const item = (code: string, more: FormElement = {}): FormElement => ({
  _class: '.FormInputItem',
  code,
  name: code,
  ...more,
})

export const riskRow = (children: FormElement[], code?: string): FormElement => ({
  _class: '.StructuredFormElement',
  structure: 'RISK_EVAL',
  code,
  children,
})

export const header = (code: string, children: FormElement[], more?: FormElement): FormElement => ({
  _class: '.NamedFormElement',
  code,
  name: code,
  children,
  ...more,
})

/**
 * A function rather than a constant, so each row gets field objects of its own.
 */
const fields = (dangers?: string) => [
  item('dangers', { required: true, value: dangers }),
  item('precautions'),
  item('probability', { valueType: 'FLOAT', defaultValue: '3,5' }),
  item('severity', { valueType: 'FLOAT' }),
  item('preventive', { valueType: 'ENTITY_REF' }),
]

/** Two sectors; the second has one section with one row. */
export const template: FormTemplate = {
  _id: 'RSKDEG',
  name: 'Assessment',
  type: 'FORM_TEMPLATE',
  firstLevelSelectionMandatory: true,
  baseElement: riskRow(fields(), 'base'),
  elements: [
    header('farm', [], { supportedNaceCodes: ['(', '^01'] }),
    header('food', [header('silo', [riskRow(fields('Dust'), 't1')])], { supportedNaceCodes: ['^10'] }),
  ],
}

/**
 * As a pattern, '^10' matches the company's code 10.73 and '^01' does not.
 */
export const newFoodForm = (): FormHolder => decorate(template, { company: { naceCodeId: '10.73' } })

/** As it comes back from the server after a save. */
export const reloaded = (form: FormHolder): FormHolder =>
  decorate(form.template, { filledForm: JSON.parse(JSON.stringify(storedFields(form))) as FilledForm })
