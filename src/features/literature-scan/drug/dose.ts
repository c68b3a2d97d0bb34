import { showNumber } from '@/core/i18n/numberFormat'
import { readNumber } from '@/framework/fields/inputs/numbers'

export interface Dose {
  amount?: number | string
  unit?: string
}

/** A number has the decimal mark of the user's language; what was typed stays as it is. */
export const amountText = (amount: Dose['amount']): string | undefined =>
  typeof amount === 'number' ? showNumber(amount) : amount

/** A typed number is stored as one: as a text, "1.500" is another dose in another language. */
export const amountFrom = (typed: string): number | string => readNumber(typed) ?? typed

/** "2.5 mg" */
export const doseText = ({ amount, unit }: Dose): string =>
  [amountText(amount), unit].filter(Boolean).join(' ')
