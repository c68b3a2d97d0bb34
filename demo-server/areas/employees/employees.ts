/*
 * Decides whether a person fits the criteria of a query that need more than comparing a field of
 * the same name. Each filter gets the wanted value, the record and access to the other records,
 * and answers yes or no. Name texts and the results of searches through other records are kept in
 * weak maps, because the filters run once for each person.
 */
import { fold } from '../../../src/ui/fold.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import type { Records } from '../../records/records.ts'
import { day } from '../../seed/random.ts'
import type { StoredRecord } from '../../records/store.ts'

type Filter = (wanted: unknown, record: StoredRecord, records: Records) => boolean

const idOf = (reference: unknown) => (reference as Reference | undefined)?._id
/**
 * Makes a list of anything: nothing gives `[]`, a single value a list of one, and a list stays a
 * list.
 */
const listOf = <Item = string>(value: unknown) => [value ?? []].flat() as Item[]

/**
 * Keyed by the record object, so a changed person must be stored as a new object, or the old text
 * keeps being searched.
 */
const nameTexts = new WeakMap<StoredRecord, string>()

/** All words have to be in the name, or in a number or an address that people know somebody by. */
const isNamed: Filter = (wanted, person) => {
  let text = nameTexts.get(person)
  if (text === undefined) {
    const { name, internalUniqueName, account } = person
    // `join` turns missing parts into empty text, so a person without an account can still be
    // found by name.
    text = fold([name, internalUniqueName, (account as { email?: string } | undefined)?.email].join(' '))
    nameTexts.set(person, text)
  }
  // The order of the words doesn't matter, and each may be just a part of a name.
  return fold(String(wanted))
    .split(/\s+/)
    .every((word) => text.includes(word))
}

/** One of the field's texts is wanted. */
const has =
  (field: string): Filter =>
  (wanted, employee) =>
    listOf(employee[field]).some((text) => listOf(wanted).includes(text))

/** Other records name the employee; they are gone through once for each list of wanted ids. */
function isNamedBy(path: string, field: string, isWanted: (record: StoredRecord, ids: string[]) => boolean) {
  // Keyed by the list object, not its contents: the search is saved only while one query passes
  // the same array for each employee. The entry can go once that array is no longer used.
  const known = new WeakMap<object, Set<unknown>>()
  return (wanted: unknown, employee: StoredRecord, records: Records): boolean => {
    const ids = wanted as string[]
    const named =
      known.get(ids) ??
      new Set(
        records
          .all(path)
          .filter((record) => isWanted(record, ids))
          .flatMap((record) => listOf(record[field]).map(idOf)),
      )
    known.set(ids, named)
    return named.has(employee._id)
  }
}

/**
 * Uses an average month of 30.44 days. Without a start date the result is NaN, which fails both
 * comparisons below, so such employees fit neither limit.
 */
const monthsEmployed = ({ jobStartDate }: StoredRecord) => (Date.now() - Number(jobStartDate)) / (30.44 * day)

/** "E11" is in the group "E00-E90". */
const isInGroup = (code: string, group: string) => {
  const [first = '', last = ''] = group.split('-')
  // Only the first three characters count, compared as text: "E11.9" becomes "E11", which lies
  // between "E00" and "E90". Both ends belong to the group.
  return code.slice(0, 3) >= first && code.slice(0, 3) <= last
}

/**
 * Accepts everybody, for criteria that may be present in a query but must not narrow it.
 */
const ignored: Filter = () => true

const worksFor: Filter = (wanted, { relatedContractorRefs }) =>
  listOf(relatedContractorRefs).some((firm) => listOf(wanted).includes(idOf(firm) ?? ''))

/** Criteria of an `EmployeeQuery` that are more than the names of fields. */
const criteria: Record<string, Filter> = {
  nameLike: isNamed,
  // A part of the occupation is enough here, while `occupationExactList` needs the whole text.
  occupationLikeList: (wanted, { occupation }) =>
    listOf(wanted).some((text) => fold(String(occupation)).includes(fold(text))),
  occupationExactList: has('occupation'),
  titleExactList: has('title'),
  skillExactList: has('skills'),
  employedWithinMonthsFrom: (wanted, employee) => monthsEmployed(employee) >= Number(wanted),
  employedWithinMonthsTo: (wanted, employee) => monthsEmployed(employee) <= Number(wanted),
  // Both age limits are exclusive: `ageAfter: 40` starts at 41.
  ageAfter: (wanted, { age }) => Number(age) > Number(wanted),
  ageBefore: (wanted, { age }) => Number(age) < Number(wanted),
  gender: (wanted, { gender }) => wanted === 'ALL' || wanted === gender,
  stdGroupIds: isNamedBy('predefined-employee-group-membership', 'groupableRef', ({ groupId }, ids) =>
    ids.includes(groupId as string),
  ),
  machineryIds: isNamedBy('machinery', 'employeeRefs', ({ _id }, ids) => ids.includes(_id)),
  machineryTypeIds: isNamedBy('machinery', 'employeeRefs', ({ machineryTypeRef }, ids) =>
    ids.includes(idOf(machineryTypeRef) ?? ''),
  ),
  tagsIdsIn: (wanted, { tags }) => listOf(tags).some((tag) => listOf(wanted).includes(idOf(tag) ?? '')),
  // The id of a disease reference serves as its diagnosis code.
  icd10DiagnosisCodeItemIds: (wanted, { chronicDiseaseRefs }) =>
    listOf(chronicDiseaseRefs).some((disease) =>
      listOf(wanted).some((group) => isInGroup(idOf(disease) ?? '', group)),
    ),
  icd10DiagnosisCodeSetId: ignored,
  // What the form of a group keeps beside its criteria.
  departments: ignored,
  occupationCodeList: ignored,
  registrationTypesWithNames: ignored,
  ageRestrictionWorksWithOr: ignored,
}

export default defineArea({
  filters: {
    employee: criteria,
    'third-party-person': { nameLike: isNamed },
    'subcontractor-employee': { nameLike: isNamed },
    user: {
      nameLike: isNamed,
      onlySubcontractorUsers: (_wanted, { _class }) => String(_class).includes('Subcontractor'),
      subcontractorId: worksFor,
      subcontractorIds: worksFor,
    },
  },
})
