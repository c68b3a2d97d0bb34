import { showNumber } from '@/core/i18n/numberFormat'

export interface Dose {
  amount?: number | string
  unit?: string
}

/** A number has the decimal mark of the user's language; what was typed stays as it is. */
export const amountText = (amount: Dose['amount']): string | undefined =>
  typeof amount === 'number' ? showNumber(amount) : amount

/** "2.5 mg" */
export const doseText = ({ amount, unit }: Dose): string =>
  [amountText(amount), unit].filter(Boolean).join(' ')
