/*
 * Seeds the settings of one plant and, for each site, a few actions that stem from no finding.
 * Both seeds write through the shared samples object. The actions run after the incidents and
 * processes seeds, and one of them links to an open simple task that the site already has.
 */
import { defineArea } from '../../areas.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { plantId } from '../../seed/tenants.ts'

const config = 'com.halvestor.tulan.model.managingentity.config'
/**
 * Each entry becomes one stored record for the plant, told apart by its _class.
 */
const plantSettings = [
  {
    _class: `${config}.CapaBehaviourManagingEntityConfigStrategy`,
    actionBehaviourEnabled: true,
    processBehaviourEnabled: true,
  },
  {
    _class: `${config}.RiskScoringMethodPolicyConfigStrategy`,
    applicableRiskScoringMethods: ['MATRIX', 'FINE_KINNEY', 'PEAR_MATRIX_COMBINED', 'SIMPLIFIED', 'KESTRA'],
  },
]

const texts = {
  tr: {
    done: 'Acil çıkış yönlendirme levhalarının yenilenmesi',
    notes: [
      'On iki levha fotolüminesan olanlarla değiştirildi.',
      'Gece vardiyasında görünürlük kontrol edildi.',
    ],
    suspended: 'Yemekhane girişine kaymaz zemin kaplaması',
    ofTask: 'Yangın söndürücülerin yerlerinin işaretlenmesi',
  },
  en: {
    done: 'Renew the emergency exit signs',
    notes: ['Twelve signs replaced with photoluminescent ones.', 'Visibility checked on the night shift.'],
    suspended: 'Lay anti-slip flooring at the canteen entrance',
    ofTask: 'Mark the places of the fire extinguishers',
  },
}

export default defineArea({
  seeds: {
    // The plant offers processes and every scoring method; the other tenants keep the defaults.
    actionSettings: {
      // Creation dates are added here, so that plantSettings holds just what differs between the
      // records.
      fill({ samples, sites }) {
        const plant = sites.find(({ ownerId }) => ownerId === plantId)!
        for (const settings of plantSettings)
          samples.add('managing-entity-config-strategy', plant, { ...settings, creationDate: at(400, 9) })
      },
    },
    // Actions that answer no finding; the others are made with the records that they stem from.
    standaloneActions: {
      after: ['incidents', 'processes'],
      fill({ samples, sites }) {
        for (const site of sites) {
          const { done, notes, suspended, ofTask } = texts[site.language]
          // The given fields are spread last and so win over the shared ones: the suspended action
          // empties assigneeRefs, and the one from a task replaces the empty stemmingEntityRefs.
          const add = (fields: { creationDate: number; [field: string]: unknown }) =>
            samples.of('preventive', site, {
              cpaType: 'PREVENTIVE',
              capaBehaviour: { _class: '.ActionBehaviour' },
              assigneeRefs: [site.safety],
              stemmingEntityRefs: [],
              channel: 'WEB',
              ...fields,
            })
          // The first argument of at counts days back, so this action was made 70 days ago, was
          // due 40 days ago and was completed 45 days ago, five days ahead of its due date.
          add({
            name: done,
            state: 'Completed',
            creationDate: at(70, 10),
            dueDate: at(40, 17),
            completionDate: at(45, 15),
            completionNotes: notes,
          })
          add({ name: suspended, state: 'Suspended', creationDate: at(120, 9), assigneeRefs: [] })
          // A site with no open task gets no third action, since the reference needs a real
          // record. Its waiting state also keeps the action out of ordinary lists, which leave out
          // AwaitingTaskCompletion unless the query asks for it.
          const task = samples.ofSite('simple-task', site).find(({ state }) => state === 'Open')
          if (task)
            add({
              name: ofTask,
              state: 'AwaitingTaskCompletion',
              creationDate: at(2, 11),
              stemmingEntityRefs: [
                { ...refTo('simple-task', task), type: 'com.halvestor.tulan.model.simpletask.SimpleTask' },
              ],
            })
        }
      },
    },
  },
})
