import { defineArea } from '../../areas.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'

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

// Actions that answer no finding; the others are made with the records that they stem from.
export default defineArea({
  seeds: {
    standaloneActions: {
      after: ['incidents', 'processes'],
      fill({ samples, sites }) {
        for (const site of sites) {
          const { done, notes, suspended, ofTask } = texts[site.language]
          const add = (fields: { creationDate: number; [field: string]: unknown }) =>
            samples.of('preventive', site, {
              cpaType: 'PREVENTIVE',
              capaBehaviour: { _class: '.ActionBehaviour' },
              assigneeRefs: [site.safety],
              stemmingEntityRefs: [],
              channel: 'WEB',
              ...fields,
            })
          add({
            name: done,
            state: 'Completed',
            creationDate: at(70, 10),
            dueDate: at(40, 17),
            completionDate: at(45, 15),
            completionNotes: notes,
          })
          add({ name: suspended, state: 'Suspended', creationDate: at(120, 9), assigneeRefs: [] })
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
