/*
 * Derives the text key of a requirement strategy from its class name.
 */
import { defineModule } from '@/framework/declaration/defineModule'

export default defineModule({
  labels: {
    requirementStrategy: {
      keyOf(strategyClass) {
        // ".CompanyScaleRequiredRequirementStrategy" gives "CompanyScaleRequired"; other endings
        // give undefined.
        const kind = /(\w+)RequirementStrategy$/.exec(strategyClass)?.[1]
        return kind && `COVERAGE.STRATEGY.${kind}`
      },
    },
  },
})
