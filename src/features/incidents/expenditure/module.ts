/*
 * Registers the style and name for the expenditure class, here without an icon.
 */
import { defineModule } from '@/framework/declaration/defineModule'
import { expenditureClass } from './expenditure'

export default defineModule({
  typeInfo: [
    { keys: [expenditureClass], info: { clazz: 'text-primary', name: 'EXPENDITURE.MULTIPLE_NAME' } },
  ],
})
