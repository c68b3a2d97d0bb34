/*
 * Turns each of the three known person types into a label key and gives undefined for others.
 */
import { defineModule } from '@/framework/declaration/defineModule'

const personTypes = ['EMPLOYEE', 'SUBCONTRACTOR', 'THIRD_PARTY']

export default defineModule({
  labels: {
    personType: { keyOf: (type) => (personTypes.includes(type) ? `PERSON_TYPE.${type}` : undefined) },
  },
})
