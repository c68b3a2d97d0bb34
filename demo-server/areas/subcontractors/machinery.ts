/*
 * Adds the rules for subcontractors' machines: what a new machine takes from its firm, who may
 * change its state, and how an uploaded sheet is read. Creation takes the owner from the firm,
 * updates keep the firm that is stored, and the import resolves types and operators from the texts
 * in the cells. The import route answers with proposed machines and stores none itself.
 */
import { defineArea } from '../../areas.ts'
import type { Reference } from '../../context.ts'
import { noteState } from '../../records/history.ts'
import { type Records, typeOf } from '../../records/records.ts'
import type { StoredRecord } from '../../records/store.ts'
import { forbidden, Refusal } from '../../refusal.ts'
import { refTo } from '../../seed/samples.ts'
import { answerTrial, type CellReaders, Fault } from '../general/imports.ts'
import { readMachineryType } from '../inspections/machinery.ts'

const path = 'subcontractor-machinery'
const plain = (text: unknown) => String(text ?? '').toLocaleLowerCase('tr')

function readOperators(text: string, firmId: string, records: Records): Reference[] {
  const people = records.query('subcontractor-employee', { subcontractorIds: [firmId] })
  const names = text.split(',').map((name) => name.trim())
  // Empty parts are dropped, so a cell with two names and a stray comma gives two operators. The
  // first unknown name throws, and the cell then yields no operators.
  return names.filter(Boolean).map((name) => {
    const found = people.find((person) => plain(person.name) === plain(name))
    if (found) return refTo('subcontractor-employee', found)
    throw new Fault([
      `Firmada “${name}” adında bir çalışan yok.`,
      `The firm has no employee named “${name}”.`,
    ])
  })
}

const readersFor = (firmId: string, records: Records): CellReaders => ({
  name: String,
  model: String,
  internalUniqueName: String,
  capacity: String,
  machineryType: (text) => readMachineryType(text, records),
  operatorName: (text) => readOperators(text, firmId, records),
})

export default defineArea({
  defaults: {
    [path](sent, records) {
      const firm = records.find(
        'subcontractor',
        String((sent.subcontractorRef as Reference | undefined)?._id),
      )
      // An unknown firm and a missing name are both refused here, before the firm's ownerId is
      // read.
      if (!firm || !sent.name) throw new Refusal(400, 'MALFORMED_REQUEST')
      return { ownerId: firm.ownerId, state: 'NOT_PROHIBITED' }
    },
  },
  routes(app, { store }) {
    app.put(`/tulan/${path}`, async (c) => {
      const { records } = c.var
      const sent = await c.req.json<StoredRecord>()
      const known = records.get(path, sent._id)
      const state = sent.state ?? known.state
      // A firm neither bans its own machines nor lets them in again.
      if (records.user.relatedContractorRefs && state !== known.state) throw forbidden()
      // The stored firm wins over the sent one, so a save can't move a machine to another firm.
      const saved = records.update(path, { ...sent, state, subcontractorRef: known.subcontractorRef })
      noteState(store, records, known, state)
      return c.json(saved)
    })
    app.post(`/tulan/${path}/import/upload/:firmId`, async (c) => {
      const { records } = c.var
      records.demand(typeOf(path).rights.create)
      const firm = records.get('subcontractor', c.req.param('firmId'))
      const { newEntities, ...found } = await answerTrial(c, path, undefined, readersFor(firm._id, records))
      // operatorName is taken out of each row and returned as employeeRefs, while machineryType
      // stays and is also given as machineryTypeRef.
      return c.json({
        ...found,
        newEntities: newEntities.map(({ operatorName, ...row }) => ({
          ...row,
          ownerId: firm.ownerId,
          subcontractorRef: refTo('subcontractor', firm),
          machineryTypeRef: row.machineryType,
          employeeRefs: operatorName,
        })),
      })
    })
  },
})
