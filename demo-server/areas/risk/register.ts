/*
 * Keeps the risk register, above all the state and current score that follow from the measures
 * linked to a risk. Both are worked out by derivedOf from the risk and the stored corrective
 * actions, and laid over whatever was sent on saving and after creation. Since an action can be
 * completed without touching its risk, a middleware also refreshes the stored risks before the
 * handlers behind it run.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { readQuery } from '../../records/recordRoutes.ts'
import type { Store, StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { createImportedAction } from '../incidents/importedRows.ts'
import { riskImport } from './riskImport.ts'

type Fields = Record<string, unknown>

/**
 * The scoring expected once the related measure is in place.
 */
interface AfterAction {
  riskScoring?: Fields
  relatedEntity: Reference
}

const referencesIn = (value: unknown) => (value ?? []) as Reference[]

/** A corrective action counts once it is completed; any other measure is taken to be in place. */
function isInPlace(store: Store, { _id, type }: Reference): boolean {
  const isAction = /PREVENTIVE_ACTION|PreventiveAction/.test(String(type))
  // An action that can't be found has no state and so counts as not in place.
  return !isAction || store.get('preventive', _id)?.state === 'Completed'
}

/** What the server works out itself. The current score is the one after the last measure in place. */
function derivedOf(store: Store, risk: Fields): Fields {
  const actions = referencesIn(risk.riskResolverRefs)
  // The last entry in list order counts, not the latest by date, and entries without a score are
  // passed over. With an initial score of 200, then 90 after a completed action and 40 after an
  // open one, the current score is 90.
  const reached = ((risk.riskScoringAfterActions ?? []) as AfterAction[]).findLast(
    ({ riskScoring, relatedEntity }) => riskScoring?.riskScore && isInPlace(store, relatedEntity),
  )
  // Without a reached entry the initial scoring applies, but only if it has a score; otherwise
  // there is no current one.
  const current = reached?.riskScoring ?? (Object(risk.riskScoring).riskScore ? risk.riskScoring : undefined)
  const isResolved = actions.every((action) => isInPlace(store, action))
  // The empty list has to be tested first: `every` is true for no actions, and a risk without
  // measures would come out as RESOLVED.
  return {
    state: !actions.length ? 'IDENTIFIED' : isResolved ? 'RESOLVED' : 'RESOLUTION_DEFINED',
    currentRiskScoring: current,
    activeScore: current,
    requirementStrategy: Object(risk.riskAffected).requirementStrategy,
  }
}

/** Actions are completed without the risk being saved. */
function followActions(store: Store, risks: readonly StoredRecord[]): void {
  for (const risk of risks) {
    // Without measures, nothing that happens to an action can change the risk.
    if (!referencesIn(risk.riskResolverRefs).length) continue
    const derived = derivedOf(store, risk)
    // Scorings are objects, so they are compared by their JSON text. Only risks that really differ
    // are written, which keeps plain reads from rewriting the register.
    const hasChanged = (field: string) => JSON.stringify(risk[field]) !== JSON.stringify(derived[field])
    if (Object.keys(derived).some(hasChanged)) store.put('risk', { ...risk, ...derived })
  }
}

function check({ name }: Fields): void {
  if (!String(name ?? '').trim()) throw new Refusal(400, 'MALFORMED_REQUEST')
}

export default defineArea({
  routes(app, { store }) {
    app.put('/tulan/risk', async (c) => {
      const { records } = c.var
      const sent = await c.req.json<Fields | Fields[]>()
      // The derived fields come last, so a state or current score sent by the client has no
      // effect.
      function update(risk: Fields): StoredRecord {
        check(risk)
        return records.update('risk', { ...risk, ...derivedOf(store, risk) })
      }
      return c.json(Array.isArray(sent) ? records.together(() => sent.map(update)) : update(sent))
    })
    // Must stand ahead of the routes that read risks, so that lists and reports show the current
    // state.
    app.use('/tulan/risk/*', (_c, next) => {
      followActions(store, store.all('risk'))
      return next()
    })
    // The spreadsheet of one employee is that of the risks that were listed for them.
    app.post(
      '/tulan/risk/:employeeId{[0-9a-f]{24}}/:report{excel-report|has-any-queried-items-to-download}',
      async (c) => {
        c.var.records.get('employee', c.req.param('employeeId'))
        const { whole } = readQuery(await c.req.json<object>())
        // Without ids the general report would not be limited to the risks listed for the
        // employee.
        if (!whole.ids) throw new Refusal(400, 'MALFORMED_REQUEST')
        // Status 307 makes the client repeat the POST with its body, so the ids reach the general
        // report; the query string is carried over by hand.
        return c.redirect(`/rest/tulan/risk/${c.req.param('report')}${new URL(c.req.url).search}`, 307)
      },
    )
  },

  filters: {
    risk: {
      // Finds a measure whether it is planned for the risk or already listed as a current control.
      riskResolverIds: (wanted, { riskResolverRefs, currentControlMeasureRefs }) =>
        [riskResolverRefs, currentControlMeasureRefs]
          .flatMap(referencesIn)
          .some(({ _id }) => (wanted as string[]).includes(_id)),
      // Accepts a single id as well as a list of them.
      supervisedByUser: (wanted, { createdByRef }) =>
        [wanted].flat().includes((createdByRef as Reference)._id),
    },
  },
  defaults: {
    // Adds no defaults; the hook serves to refuse a new risk without a name.
    risk(sent) {
      check(sent)
      return {}
    },
  },
  afterCreate: {
    // The score after the action is taken off here, so it isn't stored on the risk under that
    // name.
    risk({ scoringAfterAction, ...created }, records, { store }) {
      // Must run before the search below, which looks among the stored actions for one that stems
      // from this risk.
      createImportedAction('risk', created as StoredRecord, records, store)
      const { preventiveAction, ...risk } = created as StoredRecord
      const action =
        preventiveAction &&
        store.all('preventive').findLast((one) => referencesIn(one.stemmingEntityRefs)[0]?._id === risk._id)
      if (action) {
        const relatedEntity = refTo('preventive', action as StoredRecord)
        // If no score after the action was given, the risk's initial scoring is used. With
        // neither, the list stays empty.
        const riskScoring = scoringAfterAction ?? risk.riskScoring
        risk.riskResolverRefs = [relatedEntity]
        risk.riskScoringAfterActions = riskScoring ? [{ riskScoring, relatedEntity }] : []
      }
      // Written from `risk`, which no longer holds preventiveAction, and derived only after the
      // references are set, since they decide the state.
      store.put('risk', { ...risk, ...derivedOf(store, risk) })
    },
  },
  imports: { risk: riskImport },
  reports: {
    // Gives the total and one count for each of the three states derivedOf can assign.
    RISK: ({ list }) => ({
      statValues: [
        { name: 'RISK.MULTIPLE_NAME', value: list.length },
        ...['IDENTIFIED', 'RESOLUTION_DEFINED', 'RESOLVED'].map((state) => ({
          name: `RISK.STATE.${state}`,
          value: list.filter((risk) => risk.state === state).length,
        })),
      ],
    }),
  },
})
