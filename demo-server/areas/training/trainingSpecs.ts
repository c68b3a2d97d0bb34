import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { refTo } from '../../seed/samples.ts'

const refersTo = (references: unknown, wanted: unknown) =>
  ((references ?? []) as Reference[]).some(({ _id }) => (wanted as string[]).includes(_id))

export default defineArea({
  filters: {
    'custom-certificate-spec': {
      includedRequiredSpecIds: (wanted, { requiredTrainingSpecRefs }) =>
        refersTo(requiredTrainingSpecRefs, wanted),
    },
    risk: {
      currentControlMeasureIds: (wanted, { currentControlMeasureRefs }) =>
        refersTo(currentControlMeasureRefs, wanted),
    },
  },
  seeds: {
    scopedTrainings: {
      after: ['training', 'scopedProtection'],
      fill({ samples, store }) {
        const group = samples.all('custom-employee-group').find(({ name }) => name === 'Yüksekte çalışanlar')!
        const spec = samples.all('custom-training-spec').find(({ name }) => name === 'Yüksekte çalışma')!
        store.put('custom-training-spec', {
          ...spec,
          necessityStrategy: { _class: '.AlwaysNecessaryNecessityStrategy' },
          requirementStrategy: {
            _class: '.CustomEmployeeGroupBasedRequirementStrategy',
            dynamicGroupRefs: [refTo('custom-employee-group', group)],
          },
        })
        for (const risk of store.all('risk'))
          if (risk.ownerId === spec.ownerId && risk.name === 'İskeleden düşme')
            store.put('risk', {
              ...risk,
              currentControlMeasureRefs: [
                ...((risk.currentControlMeasureRefs ?? []) as Reference[]),
                refTo('custom-training-spec', spec),
              ],
            })
      },
    },
  },
  routes(app) {
    // The system's own trainings stand among those of the tenant.
    app.post('/tulan/custom-training-spec/all-included-default/:ownerId', (c) =>
      c.json(c.var.records.query('custom-training-spec', { notPaged: true })),
    )
  },
})
