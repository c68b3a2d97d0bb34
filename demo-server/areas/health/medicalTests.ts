/*
 * Holds the results of medical tests, imports them by test code, and seeds results, requirements
 * and templates. The code objects that records carry come from codesOf, for the import and the
 * seed alike. The seed uses requirements twice: the first entry says which tests addResults makes,
 * and each entry becomes a specification tied to an employee group.
 */
import { defineArea } from '../../areas.ts'
import { at, day, daysAgo } from '../../seed/random.ts'
import { refTo, type Samples, type Site } from '../../seed/samples.ts'
import { Fault } from '../general/imports.ts'
import { testCodes } from './references.ts'

const path = 'healthcare/examination-test-item'
/**
 * Keeps the order of the ids. They have to be in testCodes, since the assertion hides a miss,
 * which would give an object with _class alone.
 */
const codesOf = (...ids: string[]) =>
  ids.map((id) => ({ ...testCodes.find(({ _id }) => _id === id)!, _class: '.ExaminationTestCode' }))

const codeOf = (value: unknown) => (value as { _id?: string } | undefined)?._id

/** What the members of a group need, and for how many months a result counts. */
const requirements: [group: string, months: number, description: string, codes: string[]][] = [
  ['Yüksekte çalışanlar', 12, 'Yüksekte çalışma izni için yıllık kontrol', ['34534-8', '58410-2', '89015-2']],
  ['50 yaş üstü', 24, '', ['34534-8']],
]

/** Most of those who work at height have been tested within the year. */
function addResults(samples: Samples, site: Site): void {
  const { chance } = site
  const members = site.employees.filter(({ skills }) => [skills].flat().includes('Yüksekte çalışma'))
  // Takes the tests of the first requirement, so the entry for work at height has to stay first.
  for (const employee of members)
    for (const testCode of codesOf(...requirements[0]![3])) {
      // Reaches back further than a year, so a result may lie beyond the 12 months for which it
      // counts.
      const completionDate = at(chance.number(5, 420), 11)
      // Drawn for each test, not once per employee, so a member may have some results and lack
      // others.
      if (chance.chance(0.8))
        samples.of(path, site, {
          name: testCode.name,
          testCode,
          employeeRef: refTo('employee', employee),
          createdByRef: site.doctor,
          dueDate: completionDate - day,
          creationDate: completionDate - day,
          completed: true,
          completionDate,
          value: 'Normal',
          anomalyFound: false,
          state: 'COMPLETED',
        })
    }
}

export default defineArea({
  filters: {
    [path]: {
      testCodes: (wanted, { testCode }) => [wanted].flat().includes(codeOf(testCode)),
    },
  },
  imports: {
    [path]: {
      readers: () => ({
        testCode(text) {
          const found = testCodes.find(({ _id }) => _id === text)
          // Goes through codesOf so that the code carries its _class like the seeded ones.
          if (found) return codesOf(found._id)[0]
          throw new Fault([`“${text}” LOINC kodu bulunamadı.`, `There is no LOINC code “${text}”.`])
        },
        value: String,
        minValue: String,
        maxValue: String,
      }),
      // An empty panelCode is left out of the record altogether.
      finish: ({ panelCode, ...row }) => ({
        ...row,
        completed: true,
        state: 'COMPLETED',
        ...(panelCode ? { panelCode } : {}),
      }),
    },
  },
  seeds: {
    medicalTests: {
      after: ['cooperation', 'health'],
      fill({ samples, sites }) {
        for (const site of sites) addResults(samples, site)
        // From here on only the first site gets records.
        const [site] = sites
        for (const [name, validForMonths, description, codes] of requirements) {
          // The group is found by name, so it has to be seeded earlier and named exactly as in
          // requirements.
          const group = samples.all('custom-employee-group').find((one) => one.name === name)!
          // An empty description adds no field. A validity of 12 months gives a creation date 120
          // days back, 24 months give 240.
          samples.add('healthcare/examination-test-item-spec', site, {
            codes: codesOf(...codes),
            validForMonths,
            ...(description && { description }),
            requirementStrategy: {
              _class: '.CustomEmployeeGroupBasedRequirementStrategy',
              dynamicGroupRefs: [refTo('custom-employee-group', group)],
            },
            createdByRef: site.doctor,
            creationDate: daysAgo(10 * validForMonths),
          })
        }

        // Asked for lately, and not answered yet.
        for (const code of codesOf('2345-7', '718-7')) {
          const employee = site.employeeOf()
          // Neither completed nor value is set, which tells these from the answered ones, as the
          // state is the same.
          samples.of(path, site, {
            name: code.name,
            testCode: code,
            employeeRef: refTo('employee', employee),
            createdByRef: site.doctor,
            dueDate: daysAgo(3),
            creationDate: daysAgo(3),
            state: 'COMPLETED',
          })
        }

        // The first text of an entry is the template's name, the rest are test codes.
        for (const [name, ...codes] of [
          ['İşe giriş tetkikleri', '58410-2', '24356-8', '24648-8', '89015-2'],
          ['Gürültü ve toz', '89015-2', '81458-2'],
        ] as const)
          samples.add('user-saved-info-template', site, {
            _class: 'com.halvestor.tulan.model.template.examinationtest.CustomExaminationTestTemplate',
            name,
            testCodes: codesOf(...codes),
            createdByRef: site.doctor,
            creationDate: daysAgo(200),
          })
      },
    },
  },
})
