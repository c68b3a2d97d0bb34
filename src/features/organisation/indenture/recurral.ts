/*
 * Pairs the ways of paying with their label keys, for choices in forms and for showing the
 * translated name of one.
 */
import { t } from '@/ui/translate'
import type { Recurral } from '../setup/contractSetup'

/** How often a service contract is paid. */
export const recurrals: { value: Recurral; label: string }[] = [
  { value: 'MONTHLY', label: 'DIRECTIVE.DIAGNOSIS.MONTHLY' },
  { value: 'YEARLY', label: 'RECURRAL.YEARLY' },
  { value: 'SINGLEPAYMENT', label: 'indenture.SINGLE_PAYMENT' },
]

export function recurralName(recurral: Recurral | undefined): string {
  const label = recurrals.find(({ value }) => value === recurral)?.label
  // Nothing is translated for a missing or unlisted value, which gives an empty string.
  return label ? t(label) : ''
}
