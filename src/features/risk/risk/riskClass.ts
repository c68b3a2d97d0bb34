/**
 * Ties the short scopes of affected people to the class names in the records, in both directions.
 */
export const riskClass = 'com.halvestor.tulan.model.risk.Risk'

export type AffectedScope = 'EVERYONE' | 'FREE_TEXT' | 'EMPLOYEE_SET'

/**
 * The `Record` type makes a scope without a class a compile error.
 */
export const affectedClasses: Record<AffectedScope, string> = {
  EVERYONE: 'com.halvestor.tulan.model.risk.Everyone',
  FREE_TEXT: 'com.halvestor.tulan.model.risk.FreeTextRiskAffected',
  EMPLOYEE_SET: 'com.halvestor.tulan.model.risk.RequirementStrategyRiskAffected',
}

/**
 * Gives undefined for a missing or unknown class.
 */
export const scopeOf = (affectedClass?: string): AffectedScope | undefined =>
  (Object.keys(affectedClasses) as AffectedScope[]).find((scope) => affectedClasses[scope] === affectedClass)
