export const cellPhoneLength = 10

/** The digits of a phone number as it was typed or pasted, without the trunk zero or country code. */
export function cellPhoneDigits(typed: string): string {
  const digits = typed.replace(/\D/g, '')
  return typed.trim().startsWith('+')
    ? digits.slice(-cellPhoneLength)
    : digits.replace(/^0+/, '').slice(0, cellPhoneLength)
}

/** As "999-9999999". */
export const cellPhoneText = (digits: string): string =>
  digits.length > 3 ? `${digits.slice(0, 3)}-${digits.slice(3)}` : digits
