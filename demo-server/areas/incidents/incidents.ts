/*
 * Saves incidents and serves their filters, report figures, prints and OSHA log. Name and state
 * are derived from the description and from `investigationRequired`: `defaults` does this for new
 * incidents, and the route does it for changed ones. `classified` feeds both the charts and the
 * filters, so the `query` of a chart point names a filter defined here.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { readQuery } from '../../records/recordRoutes.ts'
import type { Point, ReportRequest } from '../../records/reports.ts'
import type { StoredRecord } from '../../records/store.ts'
import { Refusal } from '../../refusal.ts'
import { affectedOf, incidentPrint, osha300Log } from './incidentPrints.ts'

type Fields = Record<string, unknown>

const longestName = 80

/** The first sentence of the description. */
function nameOf(description: unknown): string {
  // A period ends the sentence only after three letters and before a space or the end, so “The no.
  // 5 press jammed. Nobody was hurt.” gives “The no. 5 press jammed”. A line break ends it as
  // well.
  const [sentence = ''] = String(description)
    .trim()
    .split(/(?<=\p{L}{3})\.(?:\s|$)|\n/u)
  return sentence.length > longestName ? `${sentence.slice(0, longestName)}…` : sentence
}

/** Asking for an investigation starts one; taking that back ends one that has not begun. */
function stateOf({ investigationRequired, state }: Fields): unknown {
  // A state beyond NOT_REQUIRED is kept, so saving an incident again does not restart its
  // investigation.
  if (investigationRequired === true && (!state || state === 'NOT_REQUIRED')) return 'AWAITING_INVESTIGATION'
  const hasBegun = !!state && state !== 'AWAITING_INVESTIGATION'
  // Only an explicit `false` takes the request back. When the flag is missing, the state stays as
  // it was sent.
  return investigationRequired === false && !hasBegun ? 'NOT_REQUIRED' : state
}

const idsIn = (wanted: unknown, value: unknown) =>
  [wanted].flat().includes((value as Reference | undefined)?._id)

const classified = [
  { chart: 'INCIDENT.INJURY_TYPE', field: 'injuryType' },
  { chart: 'INCIDENT.AFFECTEDBODYPART', field: 'affectedBodyPart' },
  { chart: 'INCIDENT.DEVIATION', field: 'deviation' },
]

function classificationCharts(list: StoredRecord[]) {
  return classified.flatMap(({ chart, field }) => {
    const points = new Map<string, Point>()
    // Incidents without the code drop out through the empty array. Three injuries with the codes
    // 51, 12 and 51 give two points, with the values 2 and 1.
    for (const code of list.flatMap((one) => (affectedOf(one)[field] as Reference | undefined) ?? [])) {
      const point = points.get(code._id) ?? {
        name: code.name ?? '',
        value: { value: 0 },
        query: { [`${field}Ids`]: [code._id] },
      }
      point.value.value++
      points.set(code._id, point)
    }
    // The most frequent code comes first, and a field that no incident has filled gets no chart.
    const value = [...points.values()].toSorted((one, other) => other.value.value - one.value.value)
    return value.length ? [{ name: chart, comparable: false, value: [{ name: chart, value }] }] : []
  })
}

const report = ({ list, charts }: ReportRequest) => ({
  statValues: [
    { name: 'INCIDENT.ALL', value: list.length },
    { name: 'INCIDENT.WITH_LOST_DAYS', value: list.filter(({ lostDays }) => Number(lostDays) > 0).length },
    {
      name: 'FORMS.TOTALWORKLOSS',
      value: list.reduce((sum, { lostDays }) => sum + Number(lostDays ?? 0), 0),
    },
  ],
  aggregates: [...charts, ...classificationCharts(list)],
})

export default defineArea({
  defaults: { incident: (sent) => ({ name: nameOf(sent.description), state: stateOf(sent) }) },
  reports: { INCIDENT: report },
  printLines: { incident: (incident, _records, form) => incidentPrint(incident, form) },
  filters: {
    incident: {
      ...Object.fromEntries(
        classified.map(({ field }) => [
          `${field}Ids`,
          (wanted: unknown, incident: StoredRecord) => idsIn(wanted, affectedOf(incident)[field]),
        ]),
      ),
      // Looks at every person of the incident, while the code filters above look at the first one
      // only.
      employeeIds: (wanted, { employeeRelationships }) =>
        ((employeeRelationships ?? []) as Fields[]).some(({ employeeRef }) => idsIn(wanted, employeeRef)),
    },
    examinationReport: {
      // Compares with a boolean: true keeps the reports that belong to an incident, false keeps
      // the others.
      incidentReport: (wanted, { relatedIncidentRef }) => !!relatedIncidentRef === wanted,
      supervisedByUser: (wanted, { createdByRef }) => idsIn(wanted, createdByRef),
    },
    form: { includedTemplateIds: (wanted, { templateRef }) => idsIn(wanted, templateRef) },
  },
  routes(app) {
    app.on(['POST', 'PUT'], '/tulan/incident', async (c) => {
      const { records } = c.var
      const incident = await c.req.json<StoredRecord>()
      if (!incident.description || !incident.date) throw new Refusal(400, 'MALFORMED_REQUEST')
      // Not everybody who reads an incident may read health reports.
      delete affectedOf(incident).incidentReport
      if (c.req.method === 'POST') return c.json(records.create('incident', incident))
      const stored = records.get('incident', incident._id)
      // The name is derived again only when the description has changed; otherwise the stored one
      // stays. A name in the body has no effect here.
      const name = stored.description === incident.description ? stored.name : nameOf(incident.description)
      return c.json(records.update('incident', { ...incident, name, state: stateOf(incident) }))
    })

    app.post('/tulan/incident/list-pdf/OSHA300', async (c) => {
      const { records } = c.var
      records.demand('INCIDENT_LIST')
      // The list is not cut to a page of results: `whole` goes to the query, since the log is
      // sorted and divided into pages later.
      const { whole, companyQuery } = readQuery(await c.req.json<object>())
      const log = osha300Log(records, records.query('incident', whole, companyQuery))
      return c.body(new Uint8Array(log), 200, { 'Content-Type': 'application/pdf' })
    })

    app.put('/tulan/company/:id/osha', async (c) => {
      const { records } = c.var
      const { naicsCode, establishmentType, avgEmployeeCount, maxEmployeeCount } = await c.req.json<Fields>()
      // Nothing but these four fields passes from the body to the company. One that the body
      // leaves out is handed on as undefined in place of the stored value, so a client has to send
      // all four to keep them.
      const details = { naicsCode, establishmentType, avgEmployeeCount, maxEmployeeCount }
      return c.json(records.update('company', { ...records.get('company', c.req.param('id')), ...details }))
    })
  },
})
