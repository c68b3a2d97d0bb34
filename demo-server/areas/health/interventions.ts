/*
 * Keeps infirmary interventions and fills the Turkish sites with samples. The date of occurrence
 * isn't kept apart from the start: both the defaults and the put route copy startTime into it. The
 * seed turns each entry of visits into one intervention per site, and adds a linked record of
 * vitals where blood pressure was measured.
 */
import { defineArea } from '../../areas.ts'
import type { StoredRecord } from '../../records/store.ts'
import { at, minute } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { itemOf } from '../../seed/table.ts'
import { diagnosisRef } from './diagnoses.ts'
import { complaints, procedures } from './references.ts'

const path = 'healthcare/intervention'

/** What people come to the infirmary with, beside accidents. */
const visits: [complaint: string, story: string, diagnosis: string, procedures: string[], done: string][] = [
  [
    'HEADACHE',
    'Öğleden beri süren baş ağrısı',
    'R51',
    ['BLOOD_PRESSURE', 'OBSERVATION'],
    'Tansiyonu ölçüldü, yarım saat dinlendirildi.',
  ],
  [
    'DIZZINESS',
    'Vardiya başında baş dönmesi, kahvaltı yapmamış',
    'I10',
    ['BLOOD_PRESSURE', 'ECG'],
    'EKG olağan. Aile hekimine başvurması önerildi.',
  ],
  ['BACK_PAIN', 'Palet çekerken beline ağrı girdi', 'M54.5', ['INJECTION'], 'Reçetesindeki iğne yapıldı.'],
  ['FEVER', 'Sabahtan beri ateş ve boğaz ağrısı', 'J06', ['ANTIGEN'], 'Test negatif. Evine gönderildi.'],
]

export default defineArea({
  defaults: { [path]: ({ startTime }) => ({ name: 'Revir müdahalesi', occuranceDate: startTime }) },
  routes(app) {
    app.put(`/tulan/${path}`, async (c) => {
      const changed = await c.req.json<StoredRecord>()
      // Set after the spread, so a date of occurrence in the body is overwritten; the body has to
      // carry startTime.
      return c.json(c.var.records.update(path, { ...changed, occuranceDate: changed.startTime }))
    })
  },
  seeds: {
    interventions: {
      after: ['vitals'],
      fill({ samples, sites }) {
        // The stories and descriptions above exist in Turkish only.
        for (const site of sites.filter(({ language }) => language === 'tr'))
          for (const [complaint, story, diagnosis, procedureIds, description] of visits) {
            const { chance, doctor } = site
            // The minutes fall on full tens: a drawn 3 gives 30.
            const startTime = at(chance.number(20, 170), chance.number(8, 17), chance.number(0, 5) * 10)
            // Shared by the intervention and its vitals, so that both name the same employee and
            // time; a second call of employeeOf could give somebody else.
            const common = {
              employeeRef: refTo('employee', site.employeeOf()),
              createdByRef: doctor,
              startTime,
              endTime: startTime + 10 * minute,
              creationDate: startTime,
            }
            const intervention = samples.of(path, site, {
              ...common,
              name: 'Revir müdahalesi',
              assigneeRefs: [doctor],
              authorizedByRef: doctor,
              occuranceDate: startTime,
              complaints: [itemOf(complaints, 'tr', complaint)],
              story,
              diagnosisList: [{ diagnosisRef: diagnosisRef(diagnosis), diagnosisSource: 'ICD10' }],
              procedures: procedureIds.map((id) => itemOf(procedures, 'tr', id)),
              description,
            })
            // Of the visits above, the headache and the dizziness lead here. The intervention must
            // exist by now, as the vitals refer to it.
            if (procedureIds.includes('BLOOD_PRESSURE'))
              samples.of('health-vital', site, {
                ...common,
                stemmingEntityRefs: [refTo(path, intervention)],
                sistolicPressure: chance.number(132, 158),
                diastolicPressure: chance.number(70, 95),
                pulseRate: chance.number(66, 98),
              })
          }
      },
    },
  },
})
