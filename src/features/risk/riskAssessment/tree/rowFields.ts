import {
  addConsequenceTaxonomyItems,
  arrange,
  hasValue,
  isRiskRow,
  rowsOf,
  type TreeElement,
} from './elements'
import { childrenOf, type FormElement } from './form'
import { type FormHolder, rowModelOf } from './formHolder'
import { clearRiskValues, fieldGroupOf, hasRiskValues, isScoreField, plainCode } from './riskValues'

const withCode = <Field extends Pick<FormElement, 'code'>>(fields: readonly Field[], code?: string) =>
  fields.find((field) => plainCode(field.code) === plainCode(code))

/** The chosen fields become those of the rows that are added from now on; without any, the template's do. */
export function baseElementOverrideChanged(form: FormHolder, children: FormElement[]): void {
  const { elements: _replaced, ...base } = form.template.baseElement ?? {}
  form.baseElementOverrideChildren = children
  form.baseElementOverride = children.length ? { ...base, children } : undefined
}

/** Another template of the same tree. The row fields were chosen for the one before, and can't be seen beside rows. */
export function selectElement(
  form: FormHolder,
  { selectedElement, autoSelected }: Pick<FormHolder, 'selectedElement' | 'autoSelected'>,
): void {
  const isOther = selectedElement !== form.selectedElement
  Object.assign(form, { selectedElement, autoSelected })
  if (isOther && form.context.method !== 'KESTRA') baseElementOverrideChanged(form, [])
}

/** Chooses a field, and after it the others of its score group. */
export function addFieldToBaseElementOverride(
  form: FormHolder,
  field: FormElement,
  available: readonly FormElement[],
): void {
  const chosen = [...form.baseElementOverrideChildren]
  const group = fieldGroupOf(field.code, form.context.method).flatMap(
    (code) => withCode(available, code) ?? [],
  )
  for (const member of [field, ...group]) if (!withCode(chosen, member.code)) chosen.push(member)
  baseElementOverrideChanged(form, chosen)
}

export function removeFieldFromBaseElementOverride(form: FormHolder, field: FormElement): void {
  const leaving = [plainCode(field.code), ...fieldGroupOf(field.code, form.context.method)]
  const staying = form.baseElementOverrideChildren.filter(({ code }) => !leaving.includes(plainCode(code)))
  baseElementOverrideChanged(form, staying)
}

export function takeKestraFields(form: FormHolder, fields: FormElement[]): void {
  const { baseElementOverride, baseElementOverrideChildren } = form
  form.beforeKestra ??= { baseElementOverride, baseElementOverrideChildren }
  baseElementOverrideChanged(form, fields)
}

/** Gives a row the model's fields; an answer to any other field stays. */
function remodel(row: TreeElement, model?: FormElement): void {
  const fields = childrenOf(model)
  row.children = [
    ...fields.map((field) => withCode(row.children, field.code) ?? arrange(field, {}, row)),
    ...row.children.filter(({ code, value }) => hasValue(value) && !withCode(fields, code)),
  ]
}

function leaveKestra(form: FormHolder): void {
  const wasStoredSo = form.origFilledForm?.properties?.method === 'KESTRA'
  if (!form.beforeKestra && !wasStoredSo) return
  form.baseElementOverride = form.beforeKestra?.baseElementOverride
  form.baseElementOverrideChildren = form.beforeKestra?.baseElementOverrideChildren ?? []
  form.beforeKestra = undefined
  for (const row of rowsOf(form.templateArranged))
    if (row.isAdded && isRiskRow(row)) remodel(row, rowModelOf(form))
}

/** Their inputs and steps are the same. */
const matrices = ['MATRIX', 'PEAR_MATRIX_COMBINED']

/** The rows, also removed ones, whose numbers would mean something else under another method. */
export function rowsLosingScore({ context, templateArranged }: FormHolder, method: string): TreeElement[] {
  const { method: current = method } = context
  if (current === method || [current, method].every((one) => matrices.includes(one))) return []
  return rowsOf(templateArranged).filter(
    (row) => isRiskRow(row) && (hasRiskValues(row) || hasRiskValues(row, true)),
  )
}

export function applyMethod(form: FormHolder, method: string): void {
  for (const row of rowsLosingScore(form, method))
    for (const isAfter of [false, true]) clearRiskValues(row, isAfter)
  if (form.context.method === 'KESTRA' && method !== 'KESTRA') leaveKestra(form)
  form.context.method = method
  if (method === 'PEAR_MATRIX_COMBINED') rowsOf(form.templateArranged).forEach(addConsequenceTaxonomyItems)
}

/** A row of the template, or from before a change of method, can't be scored without the model's score fields. */
export function addMissingScoreFields(form: FormHolder, row: TreeElement): void {
  if (!isRiskRow(row)) return
  for (const field of childrenOf(rowModelOf(form)))
    if (isScoreField(field) && !withCode(row.children, field.code)) row.children.push(arrange(field, {}, row))
}
