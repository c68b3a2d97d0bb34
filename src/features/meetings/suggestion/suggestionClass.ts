/**
 * Holds the full class name by which suggestion records are identified.
 */
export const suggestionClass = 'com.halvestor.tulan.model.suggestion.Suggestion'
