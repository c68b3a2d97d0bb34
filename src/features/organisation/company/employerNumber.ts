/** The numbers of subcontractors' workplaces have a group more. */
const masks = {
  company: '9-9999-9999-9999999-999-99-99',
  subcontractor: '9-9999-9999-9999999-999-99-99-999',
}
const digitsIn = (mask: string) => mask.replace(/\D/g, '').length

export const employerNumberMask = (isSubcontractor: boolean): string =>
  masks[isSubcontractor ? 'subcontractor' : 'company']

export const isSubcontractorNumber = (number = ''): boolean => number.length > digitsIn(masks.company)

/** Without the group that only subcontractors have. */
export const companyNumberIn = (number?: string): string | undefined =>
  number?.slice(0, digitsIn(masks.company))

/** The form of a Turkish number; another country's has none. */
export const maskOf = (number = ''): string | undefined =>
  Object.values(masks).find((mask) => /^\d+$/.test(number) && digitsIn(mask) === number.length)

/** Where the workplace is registered: the id of a province, which stands in the number's fifth group. */
export const provinceOf = (number = ''): string | undefined =>
  maskOf(number) && String(Number(number.slice(16, 19))).padStart(2, '0')
