/*
 * Turns the rows of a filled assessment form into risks, in two requests. The first only computes:
 * it builds a risk from each stored row, adds the place that the row's section names, and sorts
 * the results into new and excluded ones. The client then sends back the risks it wants, and the
 * second request stores them. That request also records the new ids in a rollback command, so both
 * kinds of record are written within one `records.together` call.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { companyIdsOf } from '../../records/query.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { commandPackage } from '../tasks/rollbacks.ts'
import { answerOf, type StoredRow, storedRows } from './formAnswers.ts'
import { methodOfForm } from './printTemplates.ts'
import { affectedBy, rowScoring } from './riskImport.ts'

type Fields = Record<string, unknown>

/** What a risk gets when its section is named like a record of this kind. */
const mappings: Record<string, { path: string; fields(found: Reference): Fields }> = {
  ZONE: { path: 'zone', fields: (zone) => ({ zoneRefs: [zone] }) },
  OPERATION: { path: 'operation', fields: (operationRef) => ({ operationReferences: [{ operationRef }] }) },
  MACHINERY: { path: 'machinery', fields: (machine) => ({ relatedMachineryRefs: [machine] }) },
  LOCATION: { path: 'location', fields: (locationRef) => ({ locationRef }) },
  TAG: { path: 'tag', fields: (tag) => ({ tags: [tag] }) },
}

/**
 * The section's name is compared with the records of each requested kind, and what every kind
 * finds is merged. Each kind fills a different field, so a section named like both a zone and a
 * tag gets `zoneRefs` and `tags`. Kinds without a mapping are passed over, and no match leaves the
 * place empty.
 */
function placeOf(records: Records, companyId: string, kinds: string[], section: string): Fields {
  // Names must be equal to the letter. A record that lists no company counts for every company.
  const fits = (record: StoredRecord) =>
    record.name === section && (!companyIdsOf(record).length || companyIdsOf(record).includes(companyId))
  const place: Fields = {}
  for (const { path, fields } of kinds.flatMap((kind) => mappings[kind] ?? [])) {
    // Only the first match of a kind is used, even when several records share the name.
    const found = records.all(path).find(fits)
    if (found) Object.assign(place, fields(refTo(path, found)))
  }
  return place
}

/**
 * Builds a plain object and stores nothing; the row's answers are read by their codes, and the
 * score comes from `rowScoring` with the form's method.
 */
function riskOf(records: Records, form: StoredRecord, row: StoredRow): Fields {
  // The suffix picks the second set of answers: `scoring('OnActionTaken')` reads
  // `severityOnActionTaken` where `scoring()` reads `severity`.
  const scoring = (suffix = '') => rowScoring((code) => answerOf(row, code + suffix), methodOfForm(form))
  // One answer, a list of answers or none all end as one text. None gives an empty text, and
  // `riskAffected` is then left undefined.
  const affected = [answerOf(row, 'affecteds') ?? []].flat().join(', ')
  // Whether this action is found decides the state, the resolver references and whether there is a
  // score after actions.
  const action = records.find('preventive', String(answerOf(row, 'preventive')))
  const actions = action ? [refTo('preventive', action)] : []
  // Without a first score there is no score after actions either. With one, the later score falls
  // back to it when the answers for it are incomplete.
  const riskScoring = scoring()
  return {
    _class: typeOf('risk').className,
    companyRef: (form.companyRefs as Reference[])[0],
    name: answerOf(row, 'dangers'),
    potentialHarm: answerOf(row, 'risks'),
    definition: answerOf(row, 'currentSituation'),
    controlMeasures: answerOf(row, 'precautions'),
    findingDate: form.userSpecifiedCreationDate ?? form.creationDate,
    state: action ? 'RESOLUTION_DEFINED' : 'IDENTIFIED',
    riskAffected: affected ? affectedBy(records, affected) : undefined,
    riskScoring,
    riskResolverRefs: actions,
    riskScoringAfterActions: (riskScoring ? actions : []).map((relatedEntity) => ({
      relatedEntity,
      riskScoring: scoring('OnActionTaken') ?? riskScoring,
    })),
    stemmingEntityRefs: [refTo('form', form)],
  }
}

export default defineArea({
  routes(app) {
    // Completed rows, and those that the company's register has already, are left out.
    app.post('/tulan/risk/convert-risks', async (c) => {
      const { records } = c.var
      // The right to create risks is demanded even though this request only previews them.
      records.demand(typeOf('risk').rights.create)
      const { formId, sectionMappingConfig = [] } = await c.req.json<{
        formId: string
        sectionMappingConfig?: string[]
      }>()
      const form = records.get('form', formId)
      const companyId = String(companyIdsOf(form)[0])
      // The names are collected once, before the loop. Rows are compared with the register only,
      // so two rows of one form with the same name both stay in the list.
      const known = new Set(records.query('risk', { companyIds: [companyId] }).map(({ name }) => name))
      // Rows of one section share a place, so each section's name is looked up once.
      const places = new Map<string, Fields>()
      const answer = { formId, risks: [] as Fields[], excludedRisks: [] as Fields[] }
      for (const { row, groupName } of storedRows(form.data)) {
        const risk = riskOf(records, form, row)
        // A row without a danger has no name for the risk and appears in neither list.
        if (!risk.name) continue
        if (!places.has(groupName))
          places.set(groupName, placeOf(records, companyId, sectionMappingConfig, groupName))
        const list = row.completed || known.has(risk.name) ? answer.excludedRisks : answer.risks
        // The place comes last, and excluded risks carry it as well.
        list.push({ ...risk, ...places.get(groupName) })
      }
      return c.json(answer)
    })

    app.post('/tulan/risk/import/convert', async (c) => {
      const { records } = c.var
      const { formId, risks } = await c.req.json<{ formId: string; risks?: Fields[] }>()
      // A missing or empty list is refused before anything is read or written.
      if (!Array.isArray(risks) || !risks.length) throw new Refusal(400, 'MALFORMED_REQUEST')
      const { ownerId } = records.get('form', formId)
      return c.json(
        records.together(() => {
          // The risks are created first because the rollback command has to list the ids they
          // receive.
          const created = risks.map((risk) => records.create('risk', risk))
          records.create('command-request', {
            _class: `${commandPackage}rollback.RollbackRisksFromRiskAssessmentCommandRequest`,
            ownerId,
            createdPath: 'risk',
            createdIds: created.map(({ _id }) => _id),
          })
          return created
        }),
      )
    })
  },
})
