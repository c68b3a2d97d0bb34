import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { itemsOf } from '../../seed/table.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import type { StoredRecord } from '../../records/store.ts'
import { activities } from './references.ts'

const referencesIn = (value: unknown) => (value ?? []) as Reference[]
const specPath = 'activity-permission-requirement-spec'

const requirements: [name: string, group: string, dutyIds: string[]][] = [
  ['Yüksekte çalışma yeterliği', 'Yüksekte çalışanlar', ['HIGH_WORK', 'CONFINED_SPACE']],
]

export default defineArea({
  filters: {
    'activity-permission': {
      doesNotHaveStemmingEntityType: (type, { stemmingEntityRefs }) =>
        !referencesIn(stemmingEntityRefs).some((reference) => reference.type === type),
    },
    [specPath]: {
      employeeGroupIds(ids, { requirementStrategy }) {
        const { dynamicGroupRefs } = (requirementStrategy ?? {}) as StoredRecord
        return referencesIn(dynamicGroupRefs).some(({ _id }) => (ids as string[]).includes(_id))
      },
    },
  },
  seeds: {
    permitRequirements: {
      after: ['health', 'cooperation'],
      fill({ samples, sites: [site] }) {
        const codes = itemsOf(activities, 'tr')
        for (const [name, groupName, dutyIds] of requirements) {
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
