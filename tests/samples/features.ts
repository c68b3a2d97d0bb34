import { modules as features } from '@/features/index'
import { defineModule, type ModulesByPath } from '@/framework/declaration/defineModule'

/** A page that opens the short form of an incident. */
const examinations = defineModule({
  states: [
    {
      name: 'accident-examination',
      parent: 'root',
      url: '/accident-examination/:employeeId',
      component: () => import('./AccidentExamination.vue'),
    },
  ],
})

export const modules: ModulesByPath = { ...features, examinations }

// The soak test saves through the client's own request layer.
Object.assign(window, { soakClient: () => import('./soakClient') })
