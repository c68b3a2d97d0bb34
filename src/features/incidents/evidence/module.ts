/*
 * Registers one icon, style and name for evidence under both a short key and its class name.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { evidenceClass } from './evidence'

export default defineModule({
  typeInfo: [
    {
      keys: ['EVIDENCE', evidenceClass],
      info: {
        icon: 'fa-file-signature',
        clazz: 'text-primary',
        name: 'EVIDENCE.MULTIPLE_NAME',
      },
    },
  ],
})
