export {
  riskDefinition,
  riskDefinitionFromRiskScoring,
  riskScoringDisplayService,
  simplifiedRiskScore,
} from './scoring/bands'
export {
  effectiveScore,
  isScored,
  type MethodChoice,
  methodOf,
  type RiskScoring,
  riskScoringClassFromMethodName,
  riskScoringType,
  type ScoringMethod,
} from './scoring/riskScoring'
export { readLegends } from './scoring/scales'
export { riskBandColumn, riskScoreColumn } from './scoring/scoreColumns'
export { scoreAfterActionImportFields, scoreImportFields, useImportMethod } from './scoring/scoreImport'
