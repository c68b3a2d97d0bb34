/*
 * Adds sample entries to the health record of employees with a chronic disease, at Turkish sites.
 * Each such employee gets two entries under one path, a routine medicine and an operation, told
 * apart by their _class. The medicine is drawn from the items of the prescription templates and
 * then looked up among the drugs.
 */
import { defineArea } from '../../areas.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { drugs, prescriptionTemplates } from './medicine.ts'

/**
 * Flattened to single items, so a template with more items is drawn from more often.
 */
const items = prescriptionTemplates.flatMap((template) => template.items)

export default defineArea({
  seeds: {
    healthSummary: {
      after: ['health'],
      fill({ samples, sites }) {
        // A length of zero counts as false, so employees without a chronic disease are passed
        // over.
        for (const site of sites.filter(({ language }) => language === 'tr'))
          for (const employee of site.employees.filter(
            ({ chronicDiseaseRefs }) => chronicDiseaseRefs.length,
          )) {
            const item = site.chance.pick(items)
            // Each drugId in the templates must occur in drugs; the assertion hides a miss from
            // the type checker, and reading drug.name below would then throw.
            const drug = drugs.find(({ _id }) => _id === item.drugId)!
            samples.of('employee-health-record', site, {
              _class: 'com.halvestor.tulan.model.health.record.EmployeeRoutineMedication',
              employeeRef: refTo('employee', employee),
              drugRef: { ...drug, type: 'com.halvestor.tulan.model.health.examination.Drug' },
              drugName: drug.name,
              description: site.chance.pick(['Yemeklerden sonra', 'Sabahları aç karnına', 'Yatmadan önce']),
              fromPrescriptionItem: item,
              createdByRef: site.doctor,
              creationDate: at(site.chance.number(20, 300)),
            })
            // Not all that is known of somebody's health is a medicine.
            samples.of('employee-health-record', site, {
              _class: 'com.halvestor.tulan.model.health.record.EmployeeSurgery',
              employeeRef: refTo('employee', employee),
              description: 'Apendektomi',
              createdByRef: site.doctor,
              creationDate: at(400),
            })
          }
      },
    },
  },
})
