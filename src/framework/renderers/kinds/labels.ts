/*
 * Turns coded values into the words users see, from fixed texts, translated keys or labels that
 * features provide. Some kinds ignore the cell's value, or check it against other fields of the
 * row, before they choose a text.
 */
import type { EntityReference } from '@/core/records/types'
import { codeText, t } from '@/ui/translate'
import { fixedLabel, label, namedLabel } from '../factories'
import { emptyCell } from '../markup'
import type { RendererKind } from '../rendererKind'

export const priority = fixedLabel({ MINOR: 'Minör', MODERATE: 'Orta', URGENT: 'Önemli' })

/** How often the amount of a service contract is paid. */
export const paymentRecurrence = fixedLabel({
  MONTHLY: 'Aylık',
  YEARLY: 'Yıllık',
  SINGLEPAYMENT: 'Tek Ödeme',
})

export const bloodTypes: Record<string, string> = {
  A_POS: 'A Rh(+)',
  A_NEG: 'A Rh(-)',
  B_POS: 'B Rh(+)',
  B_NEG: 'B Rh(-)',
  AB_POS: 'AB Rh(+)',
  AB_NEG: 'AB Rh(-)',
  O_POS: '0 Rh(+)',
  O_NEG: '0 Rh(-)',
}
/**
 * An unknown type gives undefined, which `label` shows as the empty cell; `fixedLabel` would show
 * nothing.
 */
export const bloodType = label((type: string) => bloodTypes[type])

const genders: Record<string, string> = { MALE: 'EMPLOYEE.MALE', FEMALE: 'EMPLOYEE.FEMALE' }
/**
 * Translates while rendering, not when the module loads, and skips `t` for values without a key.
 */
export const gender = label((value: string) => genders[value] && t(genders[value]))

const templateCategory = 'RC90'

/** The class of a document, as users see it. */
export const documentType: RendererKind<
  string | null | undefined,
  { resourceCategoryRef?: EntityReference }
> = (value, type, { resourceCategoryRef }) => {
  // The order matters: a note stays a note even in the template category, while that category
  // overrides any other class. A missing class counts as a document.
  if (value === '.Note') return 'Not'
  if (resourceCategoryRef?._id === templateCategory) return 'Şablon'
  const isDocument = !value || value === '.BinaryResource' || value === '.ResourceDocumentTemplate'
  return isDocument ? 'Doküman' : emptyCell(type)
}

/**
 * Called by `approvalState` only after the row's class has been checked; other rows show an empty
 * text.
 */
const approval = namedLabel('commandRequestApprovalState')

/** Only approval requests have such a state. */
export const approvalState: RendererKind<string, { _class?: string }> = (value, type, row, binding) =>
  value && row._class?.includes('.command.approval.') ? approval(value, type, row, binding) : ''

interface Examined {
  result?: string
  examinationReason?: string
}

export const examinationResult: RendererKind<unknown, Examined> = (_value, _type, { result }) =>
  result ? codeText(`RETURN_TO_WORK.ASSESSMENT_RESULT.${result}`) : ''

export const examinationReason: RendererKind<unknown, Examined> = (value, type, row) => {
  const { result, examinationReason } = row
  // Without a result or a value the cell stays blank, even if the row has a reason. Once there is
  // either, a missing reason shows the general empty cell.
  if (!result && !value) return ''
  return examinationReason ? codeText(`FORMS.EXAMINATION_REASON.${examinationReason}`) : emptyCell(type)
}
