import { newRecordId } from '@/core/recordId'
import type { EntityReference } from '@/core/records/types'
import type { Preventive } from '../../preventive/preventive'
import { isScoringMethod, riskScoringClassFromMethodName } from '../../scoring/riskScoring'
import { withScore } from '../../scoring/scales'
import { arrayToString, getChildByCode, hasValue, rowsOf, type TreeElement } from './elements'
import { type FormHolder, rowModelOf } from './formHolder'
import type { FormHost } from './formHost'
import { getRiskValues, isScoreField } from './riskValues'

/** A form on its page. */
export interface OpenForm {
  readonly form: FormHolder
  readonly host: FormHost
}

const rowType = 'com.halvestor.tulan.model.form.FormInputItem'
const longestName = 200

export const textOf = (row: TreeElement, code: string): string =>
  arrayToString(getChildByCode(row, code)?.value)

const isWording = (item: TreeElement) =>
  (item.valueType ?? 'TEXT') === 'TEXT' && hasValue(item.value) && !isScoreField(item)

/** The texts that a row is known by: its hazard and risk, or else whatever texts it has. */
export function wordingOf(row: TreeElement): string[] {
  const hazard = textOf(row, 'dangers')
  if (hazard) return [hazard, textOf(row, 'risks')]
  return row.children.filter(isWording).map(({ value }) => arrayToString(value))
}

export const actionIdOf = (row: TreeElement): string | undefined => textOf(row, 'preventive') || undefined

/** The row that a link leads to: that of a corrective action, or else the one with the code. */
export interface RowFocus {
  actionId?: string
  code?: string
}

export function findRow(root: TreeElement, { actionId, code }: RowFocus): TreeElement | undefined {
  const rows = rowsOf(root, false)
  const ofAction = actionId && rows.find((row) => actionIdOf(row) === actionId)
  return ofAction || rows.find((row) => code && row.code === code)
}

/** The form and the row, as the origins of another record. A row without a code of its own gets one. */
export function originsOf(
  { form, host }: OpenForm,
  row: TreeElement,
  names: { form?: string; row?: string },
): EntityReference[] {
  if (!row.code || row.code === rowModelOf(form)?.code) row.code = newRecordId()
  return [
    { _id: host.formId!, uniqueName: host.uniqueName, name: names.form, type: 'FILLED_FORM' },
    { _id: row.code, parentId: host.formId, name: names.row, type: rowType },
  ]
}

/** A new corrective action, filled in from its row. */
export function actionFromRow(open: OpenForm, row: TreeElement): Preventive {
  const { supervisingUserRef, companyRefs, taskRef, method } = open.form.context
  const measures = textOf(row, 'precautions')
  const { consequenceTaxonomies: _areas, probabilityLetter: _letter, ...inputs } = getRiskValues(row)
  if (method !== 'FINE_KINNEY') delete inputs.frequency
  const given = Object.fromEntries(Object.entries(inputs).filter(([, value]) => value !== undefined))
  return {
    temporary: true,
    ...(measures.length > longestName
      ? { name: `${measures.slice(0, longestName)}...`, description: measures }
      : { name: measures }),
    assigneeRefs: supervisingUserRef ? [supervisingUserRef] : [],
    supervisingUserRef,
    companyRef: companyRefs?.[0],
    ownerId: open.host.ownerId,
    stemmingEntityRefs: [
      ...originsOf(open, row, { form: open.form.template.name, row: textOf(row, 'dangers') }),
      ...(taskRef ? [taskRef] : []),
    ],
    ...(isScoringMethod(method) && {
      riskScoring: withScore(method, { _class: riskScoringClassFromMethodName(method), ...given }),
    }),
  }
}

/** Whether an action also stems from something that is not this form, this row or the form's task. */
export function answersOthers({ form, host }: OpenForm, row: TreeElement, action: Preventive): boolean {
  const origins = action.stemmingEntityRefs ?? []
  // The row names the revision in which the action was made.
  const madeIn = origins.find(({ _id }) => _id === row.code)?.parentId
  const task = form.context.taskRef ?? form.origFilledForm?.taskRef
  const own = [host.formId, host.originalEntityId, madeIn, row.code, task?._id]
  return origins.some(({ _id }) => !own.includes(_id))
}
