import type { PendingValues } from '@/framework/router/stateDef'
import { type Drug, drugRefOf } from '../drug/drug'
import { dateCheckOf } from './dateCheck'
import { type AdverseReaction, adverseReactionClass, type TakenDrug } from './reaction'

/** The drug as the patient is supposed to have taken it. */
function suspectedDrug({ name, atcCodeRef, drugForms = [] }: Drug): TakenDrug {
  const [form] = drugForms
  const routes = form?.routes?.filter(({ _id }) => _id) ?? []
  return {
    name,
    ...(atcCodeRef && { compound: atcCodeRef.name }),
    ...(form && { amount: form.amount, unit: form.unit }),
    // With several ways to take it, only the reporter knows which it was.
    ...(routes.length === 1 && { route: routes[0] }),
  }
}

/**
 * What a new reaction to a drug starts with.
 *
 * @example openRecordDialog(adverseReactionClass, { ...newAdverseReactionOf(drug), source: 'LITERATURE' })
 */
export const newAdverseReactionOf = (drug: Drug): AdverseReaction => ({
  _class: adverseReactionClass,
  state: 'INITIAL',
  drugRef: drugRefOf(drug),
  companyRef: drug.companyRef,
  patient: {},
  adverseReactionEffect: {},
  reactions: [{}],
  labResultsMeddraItems: [],
  medicalHistoryMeddraItems: [],
  suspectedDrugs: [suspectedDrug(drug)],
  accompanyingDrugs: [],
  drugsForAdverseEffect: [],
  dateCheck: dateCheckOf({}),
})

/** In a dialog, whoever opens it brings the fields. */
export async function newReactionFields(values: PendingValues): Promise<object> {
  const drug = (await values.drug) as Drug | undefined
  return drug ? newAdverseReactionOf(drug) : {}
}
