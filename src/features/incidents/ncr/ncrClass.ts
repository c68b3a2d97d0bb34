/**
 * Holds the full class name of a finding as one shared constant.
 */
export const ncrClass = 'com.halvestor.tulan.model.ncr.NonConformity'
