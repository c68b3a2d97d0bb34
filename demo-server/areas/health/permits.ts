/*
 * Adds conditions for searching activity permissions and the rules that require them, and seeds
 * both. Permits stem from an employee's examination and take their dates from it and from the next
 * mandatory one. The rules point to employee groups, so their seeds run after those of the groups
 * and examinations.
 */
import { isOver } from '../../../src/core/days.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { itemsOf } from '../../seed/table.ts'
import { at } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import type { StoredRecord } from '../../records/store.ts'
import { activities } from './references.ts'

const referencesIn = (value: unknown) => (value ?? []) as Reference[]
const permitPath = 'activity-permission'
const specPath = 'activity-permission-requirement-spec'
const plain = (text: unknown) =>
  String(text ?? '')
    .trim()
    .toLocaleLowerCase('tr')

/**
 * The second entry must be the exact name of a seeded employee group, and the ids must occur in
 * `activities`. `addPermits` reads the ids of the first row alone.
 */
const requirements: [name: string, group: string, dutyIds: string[]][] = [
  ['Yüksekte çalışma yeterliği', 'Yüksekte çalışanlar', ['HIGH_WORK', 'CONFINED_SPACE']],
]

/** Two in three who work at height have been examined for it; half of these may not enter confined spaces. */
function addPermits(samples: Samples, site: Site): void {
  const examinations = samples.ofSite('examination', site)
  const members = site.employees.filter(({ skills }) => [skills].flat().includes('Yüksekte çalışma'))
  for (const [place, employee] of members.entries()) {
    const employeeRef = refTo('employee', employee)
    const exam = examinations.find((one) => (one.employeeRef as Reference)._id === employee._id)
    // By place in the list, 0 gets nothing, 1 gets both permits, and 2 is denied the confined
    // space; 3 starts again. Employees without an examination still count as a place.
    if (!exam || place % 3 === 0) continue
    const startDate = Number(exam.startTime)
    for (const { _id, name, groupId } of itemsOf(activities, 'tr', (_id, [groupId]) => ({ groupId })))
      if (requirements[0]![2].includes(_id))
        samples.of(permitPath, site, {
          _class: '.ActivityPermission',
          name,
          dutyId: _id,
          groupId,
          employeeRef,
          approvalStatus: place % 3 === 2 && _id === 'CONFINED_SPACE' ? 'DENIED' : 'APPROVED',
          durationScope: {
            _class: '.TimeFramed',
            startDate,
            endDate: employee.nextMandatoryExaminationDate,
          },
          stemmingEntityRefs: [refTo('examination', exam)],
          createdByRef: site.doctor,
          creationDate: startDate,
        })
  }
}

export default defineArea({
  filters: {
    [permitPath]: {
      // A permit without an end date stays valid. If the condition is false, all permits pass,
      // expired ones too.
      onlyValid: (wanted, { durationScope }) => {
        const { endDate } = (durationScope ?? {}) as { endDate?: number }
        return !wanted || !endDate || !isOver(endDate)
      },
      // Keeps permits that stem from no record of the given type, including those that name no
      // origin.
      doesNotHaveStemmingEntityType: (type, { stemmingEntityRefs }) =>
        !referencesIn(stemmingEntityRefs).some((reference) => reference.type === type),
    },
    [specPath]: {
      // Says how `nameLike` is meant; see `hidden`.
      exactName: () => true,
      // One group in common is enough; a rule without groups never matches.
      employeeGroupIds(ids, { requirementStrategy }) {
        const { dynamicGroupRefs } = (requirementStrategy ?? {}) as StoredRecord
        return referencesIn(dynamicGroupRefs).some(({ _id }) => (ids as string[]).includes(_id))
      },
    },
  },
  hidden: {
    // Narrows the search to names that equal `nameLike` once both are made plain. Without
    // `exactName` nothing is hidden.
    [specPath]: ({ name }, { nameLike, exactName }) => !!exactName && plain(name) !== plain(nameLike),
  },
  seeds: {
    permitRequirements: {
      after: ['health', 'cooperation'],
      fill({ samples, sites }) {
        for (const site of sites) addPermits(samples, site)
        // The rules are stored once, under the first site, whereas permits are added for every
        // site.
        const [site] = sites
        const codes = itemsOf(activities, 'tr')
        for (const [name, groupName, dutyIds] of requirements) {
          // Relies on the group being seeded already: if none has this name, `refTo` gets
          // undefined.
          const group = samples.all('custom-employee-group').find((one) => one.name === groupName)!
          samples.add(specPath, site, {
            name,
            requiredPermissionCodes: codes.filter(({ _id }) => dutyIds.includes(_id)),
            requirementStrategy: {
              _class: '.CustomEmployeeGroupBasedRequirementStrategy',
              dynamicGroupRefs: [refTo('custom-employee-group', group)],
            },
            createdByRef: site.doctor,
            creationDate: at(250),
          })
        }
      },
    },
  },
})
