/*
 * Seeds sample triggers for two employee groups, and a log of employees who joined or left one of
 * them. Groups are found by name among the samples already made, so this seed has to run after the
 * one it names in `after`.
 */
import { defineArea } from '../../areas.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'

/**
 * The start of a class name; each trigger below appends the rest.
 */
const mail = 'com.halvestor.tulan.model.trigger.communication.EmailTo'

/**
 * The keys have to match the names of existing groups exactly, since `groupNamed` looks them up.
 */
const triggers = {
  'Yüksekte çalışanlar': {
    _class: `${mail}EmployeeWhoTransitionedToOrFromCustomEmployeeGroupEventDefinition`,
    name: 'Yüksekte çalışma bilgilendirmesi',
    description: 'Göreve başlamadan önce eğitim ve muayeneyi hatırlatır.',
    header: 'Yüksekte çalışmaya başlamadan önce',
    content: 'İşe başlamadan önce yüksekte çalışma eğitiminizi ve muayenenizi tamamlamanız gerekir.',
  },
  '50 yaş üstü': {
    _class: `${mail}SpecifiedPartiesCustomEmployeeGroupEventDefinition`,
    name: 'Revire bildirim',
    header: 'Muayene sıklığı gözden geçirilecek çalışan',
    commaSeperatedEmails: 'revir@example.com, ik@example.com',
  },
}

export default defineArea({
  seeds: {
    groupTriggers: {
      after: ['cooperation'],
      // Takes only the first site; the others get no triggers or log entries.
      fill({ samples, sites: [site] }) {
        const groupNamed = (wanted: string) =>
          refTo(
            'custom-employee-group',
            samples.all('custom-employee-group').find(({ name }) => name === wanted)!,
          )

        for (const [group, fields] of Object.entries(triggers))
          samples.add('triggered-event-definition', site, {
            ...fields,
            transitionType: 'ADD',
            requirementStrategy: {
              _class: '.CustomEmployeeGroupBasedRequirementStrategy',
              dynamicGroupRefs: [groupNamed(group)],
            },
            creationDate: at(200),
          })

        // `skills` may be a single value or a list; flattening handles both.
        const worksAtHeight = (skills: unknown) => [skills].flat().includes('Yüksekte çalışma')
        const members = site.employees.filter(({ skills }) => worksAtHeight(skills)).slice(0, 3)
        const former = site.employees.find(({ skills }) => !worksAtHeight(skills))!
        // The former member comes last and gets the only REMOVE entry. With three members the
        // entries are dated `at(6)`, `at(25)`, `at(44)` and `at(63)`.
        for (const [index, employee] of [...members, former].entries())
          samples.add('employee-group-employee-content-transition-log', site, {
            transitionType: employee === former ? 'REMOVE' : 'ADD',
            employeeRef: refTo('employee', employee),
            employeeGroupRef: groupNamed('Yüksekte çalışanlar'),
            creationDate: at(6 + index * 19),
          })
      },
    },
  },
})
