import { viewer } from '@/core/session/viewer'

interface Numbered {
  _class?: string
  type?: string
  uniqueName?: string
}

/** A person's `uniqueName` is the national identity number. */
export const isPersonType = (type = ''): boolean =>
  /(Employee(EnrichedWithExtraInfo)?|ThirdPartyPerson|EMPLOYEE|THIRD_PARTY_PERSON)$/.test(type)

export const showsNumbersOf = (type?: string): boolean =>
  !isPersonType(type) || !!viewer()?.hasPermission('SENSITIVEINFO_EMPLOYEE_UNIQUEID')

/**
 * The number of a record or reference of any type, unless it is an identity number that the user may not see.
 *
 * @example const details = [record.name, visibleNumberOf(record)]
 */
export const visibleNumberOf = ({ _class, type, uniqueName }: Numbered): string | undefined =>
  uniqueName && showsNumbersOf(_class ?? type) ? uniqueName : undefined
