/*
 * Adds to trainings what depends on references: filters for certificates and risks, a seed that
 * ties one training to an employee group and a risk, and a route that lists a tenant's trainings
 * with the system's own. The filters and the seed meet in `currentControlMeasureRefs`, which the
 * seed fills and the risk filter searches.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { forbidden } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'

/**
 * Compared with the `_id` of a training, not with its name.
 */
const systemSpecs = ['TDK', 'ATDK', 'DK']

/**
 * One shared id is enough, and a record without references never matches.
 */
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
  defaults: { 'custom-training-spec': () => ({ remoteApplicable: true }) },
  seeds: {
    scopedTrainings: {
      after: ['training', 'scopedProtection'],
      // Group, training and risk are found by their exact Turkish names, so renaming one in the
      // samples breaks this link.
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
        // The new reference is appended, so measures that a risk already has stay. Only risks of
        // the training's own tenant are touched.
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
  routes(app, { store }) {
    // Every tenant has the system's own trainings beside those that it has made.
    app.post('/tulan/custom-training-spec/all-included-default/:ownerId', (c) => {
      const { records } = c.var
      const ownerId = c.req.param('ownerId')
      // The system's trainings come straight from `store` below, so the tenant is checked here
      // before anything is read.
      if (!records.user.ownerIds.includes(ownerId)) throw forbidden()
      const own = records.query('custom-training-spec', { ownerIds: [ownerId], notPaged: true })
      const system = store
        .all('custom-training-spec')
        .filter((spec) => systemSpecs.includes(spec._id) && !spec.archived && !own.includes(spec))
      return c.json([...own, ...system])
    })
  },
})
