/*
 * Reads risks from imported cells and scores them, and scores the rows of assessment forms by the
 * same methods. Import cells go through the readers first and then through `finish`, which splits
 * them into values before and after the action. Form rows come in through `rowScoring`, which
 * handles two methods itself and leaves the others to the shared import scoring. Text about the
 * people affected becomes a reference to groups where it can.
 */
import type { ImportRules } from '../../areas.ts'
import type { Records } from '../../records/records.ts'
import { refTo } from '../../seed/samples.ts'
import { scoredImport } from '../incidents/importedRows.ts'

type Fields = Record<string, unknown>

const scored = scoredImport('findingDate')
const model = 'com.halvestor.tulan.model.risk'
/**
 * This suffix marks a field that belongs to the state after the action; readers add it and
 * `finish` strips it.
 */
const after = 'OnActionTaken'
/**
 * Turkish lower case matters here: `ÇALIŞANLAR` becomes `çalışanlar` with a dotless ı, which the
 * default rules would turn into a dotted i.
 */
const plain = (text: unknown) => String(text).trim().toLocaleLowerCase('tr')

/** Everyone, the employee groups that the text names, or else the text itself. */
export function affectedBy(records: Records, text: string): Fields {
  if (['herkes', 'tüm çalışanlar', 'everyone', 'all employees'].includes(plain(text)))
    return { _class: `${model}.Everyone` }
  const known = records.all('custom-employee-group')
  // Each name between commas is matched without regard to case or outer spaces. A name that no
  // group has leaves `undefined` in the list.
  const groups = text.split(',').map((name) => known.find((group) => plain(group.name) === plain(name)))
  // One unknown name is enough to keep the whole text as free text, so no part of it is lost.
  if (groups.includes(undefined)) return { _class: `${model}.FreeTextRiskAffected`, description: text }
  return {
    _class: `${model}.RequirementStrategyRiskAffected`,
    requirementStrategy: {
      _class: '.CustomEmployeeGroupBasedRequirementStrategy',
      dynamicGroupRefs: groups.map((group) => refTo('custom-employee-group', group!)),
    },
  }
}

/** The score that these inputs give, if they are all there. */
const scoringOf = (inputs: Fields, riskScoringMethod: unknown) =>
  scored.finish(inputs, { riskScoringMethod }).riskScoring as Fields | undefined

/**
 * The keys are the names in the stored score, the values the answer codes of the form.
 */
const kestraCodes = {
  severity: 'severity',
  effect: 'effect_score',
  probability: 'probability',
  probabilityLetter: 'probabilityLetter',
  pastIncidents: 'past_incidents_score',
  technicalPrecautions: 'technical_precautions_score',
  training: 'training_score',
  ppe: 'ppe_score',
  legislationConformity: 'legislation_conformity_score',
}

/** The score of an assessment's row, whose answers `valueOf` gives by their codes. */
export function rowScoring(valueOf: (code: string) => unknown, method: unknown): Fields | undefined {
  // The score is taken as answered; a missing or zero score gives no scoring.
  if (method === 'SIMPLIFIED') {
    const riskScore = valueOf('riskScore')
    return riskScore ? { _class: '.SimpleRiskScoring', riskScore } : undefined
  }
  if (method === 'KESTRA') {
    const inputs = Object.fromEntries(
      Object.entries(kestraCodes).map(([input, code]) => [input, valueOf(code)]),
    )
    // Severity and effect are added and capped at 7, then the letter follows: 3 and 2 with `C`
    // give `5C`, while 5 and 4 with `C` give `7C`.
    const riskScore = `${Math.min(Number(inputs.severity) + Number(inputs.effect), 7)}${inputs.probabilityLetter}`
    // The pattern also catches missing answers, because an absent number yields `NaN` and an
    // absent letter yields `undefined` in the text.
    return /^\d[A-F]$/.test(riskScore) ? { _class: '.KestraRiskScoring', ...inputs, riskScore } : undefined
  }
  const factors = ['severity', 'probability', 'frequency'].map((name) => [name, valueOf(name)])
  const scoring = scoringOf(Object.fromEntries(factors), method)
  const areas = valueOf('consequenceTaxonomy')
  // Consequence areas are added only to a score that exists, and a single area is wrapped in a
  // list.
  return scoring && areas ? { ...scoring, consequenceTaxonomies: [areas].flat() } : scoring
}

/** Of the score's inputs before and after the action, and of the action's columns. */
export function scoreReaders(records: Records) {
  // Columns after the action use the same readers as those before it, so `severityOnActionTaken`
  // is read exactly like `severity`.
  const readers = scored.readers(records)
  const factors = ['severity', 'probability', 'frequency'].map((name) => [name + after, readers[name]!])
  return { ...readers, ...(Object.fromEntries(factors) as typeof readers) }
}

export const riskImport: ImportRules = {
  readers: (records) => ({ ...scoreReaders(records), affected: (text) => affectedBy(records, text) }),
  // `affected` is taken out first since it is already a finished object and not an input of the
  // score.
  finish({ affected, ...cells }, settings) {
    const row: Fields = {}
    const afterAction: Fields = {}
    for (const [field, value] of Object.entries(cells)) {
      // The suffix is cut off, so `probabilityOnActionTaken` lands in `afterAction` as
      // `probability` and both sets can be scored by the same code.
      if (field.endsWith(after)) afterAction[field.slice(0, -after.length)] = value
      else row[field] = value
    }
    // `Object(affected)` lets a row without affected people pass, leaving `requirementStrategy`
    // undefined. The strategy exists only when the text named known groups.
    return {
      ...scored.finish(row, settings),
      riskAffected: affected,
      requirementStrategy: Object(affected).requirementStrategy,
      scoringAfterAction: scoringOf(afterAction, settings.riskScoringMethod),
    }
  },
}
