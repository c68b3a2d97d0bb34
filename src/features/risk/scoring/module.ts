import { defineModule } from '@/framework/declaration/defineModule'
import { riskDefinitionFromRiskScoring } from './bands'
import { effectiveScore, isScored, type MethodChoice, type RiskScoring } from './riskScoring'
import { riskBandCell } from './scoreCells'

declare module '@/framework/fields/fieldKinds' {
  interface FieldKinds {
    'risk-score': FieldType<
      RiskScoring,
      {
        /** Decides which methods are offered; that of the enclosing record screen unless given. */
        recordClass?: string
        /** Preselected while the scoring has no method. */
        defaultMethod?: string
        /** While viewed: the band without figures. */
        showOnlyRiskDefinition?: boolean
        /** After the user chose a method, or entered the first value under a preselected one. */
        postSelectMethod?: (choice: MethodChoice) => void
      }
    >
  }
}

declare module '@/framework/renderers/rendererService' {
  interface FeatureKinds {
    RISK_BAND: true
    RISK_SCORE: true
  }
}

export default defineModule({
  renderers: { RISK_BAND: riskBandCell, RISK_SCORE: effectiveScore },
  labels: { riskState: { prefix: 'RISK.STATE' } },
  describeRisk: riskDefinitionFromRiskScoring,
  fieldKinds: {
    'risk-score': {
      input: () => import('./RiskScoreInput.vue'),
      display: () => import('./RiskScoreDisplay.vue'),
      props: ({ showOnlyRiskDefinition: _viewedOnly, ...settings }) => settings,
      isEmpty: (scoring) => !isScored(scoring),
      width: 12,
    },
  },
})
