/*
 * Manages operations, their steps and the references that other records hold to them. The link is
 * stored on the referring record, in `operationReferences`, so finding an operation's records,
 * printing its analysis and cleaning up after its removal all mean searching the types given by
 * `relatedTypes`. A reference names either the whole operation or one of its steps by id, so step
 * ids must survive updates. Imported rows are first merged into operations and get their step ids
 * after creation.
 */
import { entityRegistry } from '../../../src/catalog/recordTypes/entityRegistry.ts'
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { newRecordId } from '../../records/recordIds.ts'
import type { Records } from '../../records/records.ts'
import { recordTypes, typeCodes } from '../../records/recordTypes.ts'
import type { StoredRecord } from '../../records/store.ts'
import { notFound, Refusal } from '../../refusal.ts'
import { samplePdf } from '../../seed/drawings.ts'
import { at } from '../../seed/random.ts'
import { refTo } from '../../seed/samples.ts'
import { namedRecord } from '../incidents/importedRows.ts'

type Fields = Record<string, unknown>

interface Step {
  _id?: string
  name?: string
}
interface Operation extends StoredRecord {
  steps?: Step[]
}
interface OperationReference {
  operationRef?: { _id: string }
  operationStepRef?: Step
}

/**
 * A type takes part if its entry in the registry names this interface. One without an entry is
 * left out.
 */
const relatedTypes = () =>
  [...recordTypes.values()].filter(({ className }) =>
    entityRegistry.get(className)?.interfaces.includes('OperationRelatedEntity'),
  )

const referencesOf = (record: StoredRecord) => (record.operationReferences ?? []) as OperationReference[]
const refersTo = (record: StoredRecord, ids: unknown[]) =>
  referencesOf(record).some(({ operationRef }) => ids.includes(operationRef?._id))

/**
 * Copies the names as they are now, so a reference does not follow a later renaming. Without a
 * step the key `operationStepRef` is absent altogether, which is how a reference to the whole
 * operation is told apart.
 */
const referenceTo = (operation: Operation, step?: Step) => ({
  operationRef: {
    ...refTo('operation', operation),
    _class: operation._class,
    uniqueName: operation.uniqueName,
  },
  ...(step && { operationStepRef: step }),
})

/**
 * Broken over two lines for width; splitting at any run of white space also swallows the line
 * break and the indent.
 */
const summaryFields = `_id uniqueName name operationReferences state riskScoring controlMeasures lostDays
  createdByRef companyRef creationDate`.split(/\s+/)

/**
 * Types that the user may not list are passed over instead of refusing the request, so two users
 * can get different answers for one operation. The result is keyed by class name and has no entry
 * for a type without records.
 */
function ownersOf(records: Records, operationId: string): Record<string, StoredRecord[]> {
  const types = relatedTypes().filter(({ rights }) => !rights.list || records.holds(rights.list))
  const found = types.map(({ path, className }) => {
    const summaries = records
      .query(path, { operationIdsIn: [operationId] })
      .map((record) => Object.fromEntries(summaryFields.map((field) => [field, record[field]])))
      .map((summary) => ({ ...(summary as StoredRecord), actualType: className }))
    return [className, summaries] as const
  })
  return Object.fromEntries(found.filter(([, summaries]) => summaries.length))
}

/**
 * Keeps an id that a step already has, since references point to it, and gives a new one only
 * where it is missing. Nothing but the id and the name of a step is kept.
 */
const withIds = (steps: Step[] = []) => steps.map(({ _id = newRecordId(), name }) => ({ _id, name }))

/**
 * Prepares what a client sends for saving. The operation and its steps need names; an empty code
 * or an empty list of steps is left out of the result instead of being passed on.
 */
function checked(records: Records, { uniqueName, steps, ...operation }: Operation): Fields {
  if (!operation.name || steps?.some(({ name }) => !name)) throw new Refusal(400, 'MALFORMED_REQUEST')
  // The operation itself is excluded, so an update may keep its own code. A new operation has no
  // id yet and is compared with all the others.
  const isTwin = (other: StoredRecord) => other.uniqueName === uniqueName && other._id !== operation._id
  if (uniqueName && records.all('operation').some(isTwin)) throw new Refusal(400, 'OPERATION_CODE_TAKEN')
  return {
    ...operation,
    ...(!!uniqueName && { uniqueName }),
    ...(steps?.length && { steps: withIds(steps) }),
  }
}

function analysisLines(records: Records, operation: Operation): string[] {
  const related = Object.values(ownersOf(records, operation._id)).flat()
  // Called without a step, it compares `undefined` with `undefined` and so finds just the
  // references to the operation as a whole. A record that refers to two steps is printed under
  // both.
  const linesOf = (step?: Step) =>
    related
      .filter((record) =>
        referencesOf(record).some(
          ({ operationRef, operationStepRef }) =>
            operationRef?._id === operation._id && operationStepRef?._id === step?._id,
        ),
      )
      .flatMap(({ uniqueName = '', name = '', controlMeasures }) => [
        `      ${String(uniqueName)} ${String(name)}`,
        ...(controlMeasures ? [`          Önlem: ${String(controlMeasures)}`] : []),
      ])
  const steps = (operation.steps ?? []).flatMap((step, place) => [
    `${place + 1}. ${step.name}`,
    ...linesOf(step),
  ])
  // Records of the whole operation come right below the title, then an empty line and the numbered
  // steps with theirs.
  return [`${String(operation.uniqueName)} ${String(operation.name)}`, ...linesOf(), '', ...steps]
}

/**
 * `flatMap` drops the empty list that a blank part yields: “a; ;b” gives a and b.
 */
const parts = (text: string, separator: string) => text.split(separator).flatMap((part) => part.trim() || [])

/** Rows with the same code, or without one the same name, are steps of one operation. */
function merged(rows: Fields[]): Fields[] {
  const operations = new Map<unknown, Fields & { steps?: Step[] }>()
  for (const row of rows as (Fields & { steps?: Step[] })[]) {
    // The code and the name share one set of keys. A row with a code is not joined to one that has
    // only the same name.
    const key = row.uniqueName ?? row.name
    const known = operations.get(key)
    // What is known is spread over the new row, so the first row's values win and later rows add
    // only their steps. Two rows with code K1 and the steps “cut” and “weld” give one operation
    // with both, in this order. The map keeps operations in the order of their first rows.
    operations.set(key, { ...row, ...known, steps: [...(known?.steps ?? []), ...(row.steps ?? [])] })
  }
  return [...operations.values()]
}

/** Operation | what the names of its records speak of, for each step. */
const sampleRelations: Record<string, RegExp[]> = {
  'Blok montajı': [/vinç|sapan|blok/i, /iskele/i, /kaynak/i, /taşlama/i],
  'Forklift ile yükleme': [/istif|palet/i, /forklift/i],
  'Ocak şarjı': [/hurda/i, /ocak|ergimiş|sıvı metal/i],
}

export default defineArea({
  filters: { '*': { operationIdsIn: (ids, record) => refersTo(record, [ids].flat()) } },
  imports: {
    operation: {
      mayBeEmpty: ['uniqueName', 'description'],
      readers: (records) => ({
        uniqueName: String,
        // Steps are separated by semicolons and tags by commas, so the name of a step may contain
        // a comma.
        steps: (text) => parts(text, ';').map((name) => ({ name })),
        tag: (text) => parts(text, ',').map((name) => namedRecord(records, ['tag'], name)),
      }),
      finish: ({ tag, ...row }) => ({ ...row, tags: tag }),
      merge: merged,
    },
  },
  afterCreate: {
    operation(created: Operation, _records, { store }) {
      // Imported steps have only names and get their ids here. Steps that came through the route
      // have theirs from `checked`, and `withIds` leaves these alone.
      if (created.steps) store.put('operation', { ...created, steps: withIds(created.steps) })
    },
  },
  afterRemove: {
    operation({ _id }, { store }) {
      for (const { path } of relatedTypes())
        for (const record of store.all(path).filter((one) => refersTo(one, [_id]))) {
          // Only the references to the removed operation go; the record keeps those to other
          // operations.
          const operationReferences = referencesOf(record).filter(
            ({ operationRef }) => operationRef?._id !== _id,
          )
          store.put(path, { ...record, operationReferences })
        }
    },
  },
  routes(app, { store }) {
    app.post('/tulan/operation', async (c) =>
      c.json(c.var.records.create('operation', checked(c.var.records, await c.req.json<Operation>()))),
    )
    app.put('/tulan/operation', async (c) =>
      c.json(c.var.records.update('operation', checked(c.var.records, await c.req.json<Operation>()))),
    )
    app.get('/tulan/operation/operation-owners/:id', (c) => {
      const { records } = c.var
      records.demand('OPERATION_READ')
      return c.json(ownersOf(records, records.get('operation', c.req.param('id'))._id))
    })
    app.get('/tulan/operation/pdf/jsa/:id', (c) => {
      const { records } = c.var
      records.demand('OPERATION_READ')
      const lines = analysisLines(records, records.get('operation', c.req.param('id')))
      const pdf = samplePdf('İş güvenliği analizi', lines)
      return c.body(new Uint8Array(pdf), 200, { 'Content-Type': 'application/pdf' })
    })
    app.post('/tulan/operation/add-operation-references-to-records/:id/:stepId?', async (c) => {
      const { records } = c.var
      records.demand('OPERATION_READ')
      const { id, stepId } = c.req.param()
      const operation = records.get<Operation>('operation', id)
      const step = operation.steps?.find(({ _id }) => _id === stepId)
      // An unknown step must not pass for no step, or the records would be tied to the whole
      // operation.
      if (stepId && !step) throw notFound()
      const chosen = await c.req.json<Reference[]>()
      if (!Array.isArray(chosen)) throw new Refusal(400, 'MALFORMED_REQUEST')
      // Without a step id it matches only the reference to the whole operation. Adding step B to a
      // record therefore leaves its references to step A and to the operation in place.
      const isSame = ({ operationRef, operationStepRef }: OperationReference) =>
        operationRef?._id === id && operationStepRef?._id === stepId
      records.together(() => {
        for (const { type, _id } of chosen) {
          // The client may name a type by its code or by the end of its class name.
          const kind = relatedTypes().find(
            ({ path, className }) => type === typeCodes[path] || className.endsWith(String(type)),
          )
          if (!kind) throw new Refusal(400, 'MALFORMED_REQUEST')
          const record = records.get(kind.path, _id)
          // The change is written straight to the store below, so the right to modify this record
          // has to be demanded first.
          records.demandChange(kind.path, record, 'modify')
          // The same reference is taken out before it is added again. Sending a request twice
          // leaves one reference, with the names as they are at the second time.
          const others = referencesOf(record).filter((reference) => !isSame(reference))
          store.put(kind.path, { ...record, operationReferences: [...others, referenceTo(operation, step)] })
        }
      })
      return c.json({ value: true })
    })
  },
  seeds: {
    operationRelations: {
      after: ['equipment', 'incidents'],
      fill({ samples, store, sites: [provider] }) {
        samples.add('operation', provider, {
          name: 'Temizlik',
          regularity: 'ROUTINE',
          description: 'Vardiya sonunda zemin ve tezgâh temizliği',
          creationDate: at(90),
        })
        // The place of a pattern in its list is the place of the step it belongs to: for “Forklift
        // ile yükleme”, `/forklift/i` stands second and ties records to the second step. The lists
        // must therefore follow the order of the sample steps. “Temizlik” has no list and stays
        // without records.
        for (const operation of store.all<Operation>('operation'))
          for (const [place, words] of (sampleRelations[String(operation.name)] ?? []).entries())
            for (const path of ['risk', 'incident', 'non-conformity']) {
              // Takes the first record of the same owner that refers to no operation yet. A record
              // that fits several patterns thus stays with the earliest, and later ones look
              // further.
              const fitting = store
                .all(path)
                .filter(
                  (one) => one.ownerId === operation.ownerId && !one.archived && !referencesOf(one).length,
                )
                .find(({ name }) => words.test(String(name)))
              const operationReferences = [referenceTo(operation, operation.steps![place])]
              if (fitting) store.put(path, { ...fitting, operationReferences })
            }
      },
    },
  },
})
